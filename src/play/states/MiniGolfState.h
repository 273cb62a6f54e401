#pragma once
#include "camera/sequences/MiniGolfPuttCameraSequence.h"
#include "play/input/ShotInputApis.h"
#include "play/states/GolfGameState.h"

namespace Game {

class MiniGolfUI;

// What a mode of mini golf knows about its holes.
class IMiniGolfCheckpoints {
public:
    virtual ~IMiniGolfCheckpoints() = default;
    virtual Node* getFirstCheckpoint() const = 0;  // that the ball has to pass next; after the last one the flag
};

// A shot of mini golf: power and direction of the pull, and always straight.
class MiniGolfState final : public GolfGameState, public IBallLauncher {
public:
    void forceUpdateShotParameters(float power, const Vec3& direction);  // right before the launch
    void manualRotate(float degrees);                                    // the view, around the ball

    void handlePowerChange(float) override {}
    void handleAccuracyChange(float, float, float) override {}
    void handleCurlChange(float) override {}
    void onShotStart() override;
    void onShotEnd() override;
    void launchBall(float power, float accuracy, float curl) override;

    Ball* getBall() const override { return GolfGameState::getBall(); }
    Golfer* getGolfer() const override { return GolfGameState::getGolfer(); }
    float getInitialPower() const override { return original.power; }
    float getInitialAccuracy() const override { return original.pushPull; }
    float getInitialCurl() const override { return original.curl; }
    float getMaxCurl() const override { return 1; }
    float getNeedleSpeed() const override { return 0; }
    float getOverPowerNeedleSpeedPercent() const override;

    void onEnterState() override;
    void onExitState() override;
    void onCancelState() override;
    void destroyed() override;

protected:
    void load() override;

private:
    Ref<MiniGolfUI> miniGolfUI;
    Ref<MiniGolfPuttCameraSequence> miniGolfPuttingCamera;
    PlayerParameters original;  // as the player had them when the state was entered
};

}
