#pragma once
#include "models/User.h"
#include "physics/ball/Ball.h"
#include "presentation/ball/SmoothTrails.h"

namespace Game {

// The line that marks a ball's flight: behind one's own ball its last moments, behind an opponent's the whole way until
// it rests. Stands on a node below its ball, which tells it of each step.
class BallTrailEffect : public Component, public BallTrailApi {
public:
    BallTrailScriptableData playerTrailSettings, opponentTrailSettings;
    bool SetBallTrailBasedOnCarryTime = false;  // keeps the flight in view until the ball has come down
    bool isAlwaysShown = false;                 // the player cannot hide it, as those of others

    static BallTrailEffect* of(const Ball& ball);  // or none

    void setTrailProperties(TrailHandleMethod newMethod, TrailType type) override;
    void changeBallTrailBasedOnCarryTime() override { SetBallTrailBasedOnCarryTime = true; }
    void launch();
    void enableBallTrail();  // unless something hides it
    void disableBallTrail();
    void disableTrailUntilShotComplete();  // in whatever order listeners hear of the launch
    void setForceShotArcDisabled(bool isDisabled);
    bool shouldShowFollowTrail() const { return !canDisableShotArcs || showsShotArcs(); }
    void setTrailSortingOrder(int order);

    void updateFromReplay(const ShotReplayDataModel& replay, const Vec3& replayPos, float replayTime) override;
    void updateWhileStopped() override;
    void onBallStopped() override;

    void created() override;
    void update() override;
    static void describe(auto& f) {
        f.optional("playerTrailSettings", &BallTrailEffect::playerTrailSettings);
        f.optional("opponentTrailSettings", &BallTrailEffect::opponentTrailSettings);
        f.optional("SetBallTrailBasedOnCarryTime", &BallTrailEffect::SetBallTrailBasedOnCarryTime);
    }

private:
    static constexpr float cOFFSET_TO_TRAIL_TIME = 2, untilFirstBounce = 50;  // seconds
    enum class TrailState { Off, Moving, Fading };

    void onBallLaunch();
    bool showsShotArcs() const { return !globalSettings || globalSettings->showShotArcs; }
    bool isHiddenForShot() const { return ball && ball->shotSetupData && hiddenShot.lock() == ball->shotSetupData; }

    Ref<Ball> ball;
    Ref<SmoothRendererBase> smoothTrail;  // made when it is first known whose ball it is
    const BallTrailScriptableData* trailSettings = &playerTrailSettings;
    TrailHandleMethod handleMethod = TrailHandleMethod::NotSetup;
    TrailState state = TrailState::Off;
    std::shared_ptr<GlobalSettings> globalSettings;  // of the player
    std::weak_ptr<ShotSetupDataModel> hiddenShot;
    bool simRecordedBounce = false, enableOnStartup = false, canDisableShotArcs = false, forceShotArcDisabled = false;
};

}
