#pragma once
#include "play/input/SwingEvents.h"
#include "play/states/GolfGameState.h"

namespace Game {

class AimSwingState;
class FullSwingUI;

// The swing of a full shot.
class SwingState : public PulledBallState, public IAimer {
public:
    // Accuracy from 0 in the middle to 1 at the end of the arc.
    static constexpr float TOLERANCE = 0.04f;             // up to here a swing is perfect
    static constexpr float GREAT_SHOT_TOLERANCE = 0.15f;  // below it is great; neither when it is far too weak

    bool isTutorialMode() const { return tutorialMode; }
    void setTutorialMode(bool isTutorial);  // then every shot flies as it was aimed

    // Degrees by which a ball is pushed aside at the end of the arc's light middle. The club's
    // accuracy goes from 0 to 1.
    static float pushPullAtTargetZone(float accuracyOfClub);
    static SwingShotType determineSwingShotType(float power, float accuracy);
    float getAdjustedAccuracy(float accuracy) const;  // without the ball's sweet spot
    static void RaiseSwingCompleted(Ball& ball, SwingShotType shotType);

    // 0 keeps the power that reaches the aim; 1 adds a tenth of it, -1 takes away nine tenths.
    void handlePowerChange(float power) override;
    void handleAccuracyChange(float accuracy, float minAccuracyDeadZone, float maxAccuracyDeadZone) override;
    void handleCurlChange(float curl) override;
    void onShotStart() override;
    void onShotEnd() override;
    void launchBall(float power, float accuracy, float curl) override;
    void gotoAim() override;  // the shot stays as it was aimed

    float getInitialCurl() const override { return aimed.curl / PlayerParameters::CURL_MAX; }
    float getMaxCurl() const override;
    float getNeedleSpeed() const override;

    void onEnterState() override;

protected:
    void load() override;
    virtual void makeInterface(Node& container);  // makes `stateUI` below the container

private:
    void takeBackShot();

    Ref<AimSwingState> owner;
    Ref<FullSwingUI> fullSwingUI;
    bool tutorialMode = false;
};

}
