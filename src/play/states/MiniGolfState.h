#pragma once
#include "camera/sequences/SwingCameraSequence.h"
#include "play/states/GolfGameState.h"
#include "play/ui/SlingshotUI.h"

namespace Game {

class MiniGolfUI;

// What a mode of mini golf knows about its holes.
class IMiniGolfCheckpoints {
public:
    virtual ~IMiniGolfCheckpoints() = default;
    virtual Node* getFirstCheckpoint() const = 0;  // that the ball has to pass next; after the last one, the flag
};

// A shot of mini golf: the pull gives power and direction, and the ball always starts straight.
class MiniGolfState final : public PulledBallState {
public:
    // Comes right before the launch.
    void forceUpdateShotParameters(float power, const Vec3& direction);
    void manualRotate(float degrees);  // the view, around the ball

    void handlePowerChange(float) override {}
    void handleAccuracyChange(float, float, float) override {}
    void handleCurlChange(float) override {}
    void launchBall(float power, float accuracy, float curl) override;

    float getNeedleSpeed() const override { return 0; }

    void onEnterState() override;

protected:
    void load() override;

private:
    Ref<MiniGolfUI> miniGolfUI;
    Ref<MiniGolfPuttCameraSequence> miniGolfPuttingCamera;
};

// A shot of mini golf. The player does not have to hit an accuracy. Pulling the ball further to the side than can be
// aimed, or swiping beside it, turns the view around it.
//
// Power goes from 0 to 1.
class MiniGolfUI final : public SlingshotUI {
public:
    static constexpr float MIN_PULLBACK_MAGNITUDE = 20;  // units; from here on there is power

    MiniGolfUI() : SlingshotUI(0, BallDragController::On::Level) {}

    void update() override;
    static void describe(Fields<MiniGolfUI>& f) { f.inherit<SlingshotUI>(); }

protected:
    void onEnterState() override;
    float powerOf(float strength) const override;
    void pulled(float strength, float angle) override;
    void follow(const Pull& next) override { launcher->handlePowerChange(next.power); }
    void launch(const Pull& last) override;
    void waitForFinger() override {}
    void stopTimers() override {}
    bool isNeedleActive() const override { return true; }  // a replay does not wait for a needle here

private:
    MiniGolfState& state() const;

    std::optional<Vec2> lastSwipe;  // the place of a finger beside the ball, one frame ago
};

}
