#pragma once
#include "camera/sequences/SwingCameraSequence.h"
#include "play/states/PulledBallState.h"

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

}
