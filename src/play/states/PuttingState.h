#pragma once
#include "play/input/ShotInputApis.h"
#include "play/input/SwingEvents.h"
#include "play/states/GolfGameState.h"

namespace Game {

class PuttingUI;

// A putt. Pulling the ball back aims it and gives it its power; the target moves to where it would go. What the
// interface sends counts at the next frame, or at once when the ball is let go.
class PuttingState : public GolfGameState, public IBallLauncher, public IPutting {
public:
    static constexpr float TOLERANCE = 0.05f;             // below this accuracy a putt is perfect
    static constexpr float GREAT_SHOT_TOLERANCE = 0.15f;  // below this it is great
    static constexpr float MAX_PUTT_DIST_SCALE_FACTOR =
        0.75f;  // share of the way to the cup that can always be reached

    bool isTutorialMode() const { return tutorialMode; }
    void setTutorialMode(bool isTutorial);

    static PuttingShotType determinePuttingType(float power, float accuracy);  // whatever the power
    // How far off the middle still counts as straight. Beginners get more, which others win with the ball alone.
    struct DeadZone {
        bool isInside;
        float width;
    };
    DeadZone getDeadZoneInfo(float accuracyMod, float deadZoneAdditive) const;
    float getAdjustedAccuracyMod(float accuracyMod) const;
    float getStraightZone() const;  // accuracy up to which a putt starts straight

    void forceUpdateShotParameters();  // right before the launch
    virtual void updateAimingElements(bool recalculateShotArc);

    // -1 is no power, 0 all of it.
    void handlePowerChange(float power) override;
    void handleAccuracyChange(float accuracy, float minAccuracyDeadZone, float maxAccuracyDeadZone) override;
    void handleCurlChange(float) override {}
    void handlePuttingDirectionChange(const Vec3& direction) override;
    void onShotStart() override;
    void onShotEnd() override;
    void launchBall(float power, float accuracy, float curl) override;

    Ball* getBall() const override { return GolfGameState::getBall(); }
    Golfer* getGolfer() const override { return GolfGameState::getGolfer(); }
    float getAimDistance(float power) const { return (power + 1) * maxAimerDistInFeet; }
    float getInitialPower() const override { return originalRequiredPower; }
    float getInitialAccuracy() const override { return originalPushPull; }
    float getInitialCurl() const override { return originalCurl; }
    float getMaxCurl() const override { return 1; }
    float getNeedleSpeed() const override;
    float getOverPowerNeedleSpeedPercent() const override;

    void onEnterState() override;
    void onExitState() override;
    void onCancelState() override;
    void update() override;
    void destroyed() override;

protected:
    void load() override;

    int userTrophies = 0;  // when the state was made

private:
    void placeAimer();
    void takePower();
    void shutDown();

    Ref<PuttingUI> puttingUI;
    bool tutorialMode = false;
    float originalRequiredPower = 1, originalPushPull = 0, originalCurl = 0;
    float newPowerMod = -1, newAccuracyMod = 0, maxAimerDistInFeet = 0;
    Vec3 puttingDirection{0};
    bool isDirty = false;  // the latest inputs do not show yet
};

}
