#pragma once
#include "play/input/SwingEvents.h"
#include "play/states/GolfGameState.h"

namespace Game {

class PuttingUI;

// A putt. Pulling the ball back sets its direction and power, and the target moves to where the ball would go. What the
// interface sends takes effect in the next frame, or at once when the ball is let go.
class PuttingState : public PulledBallState, public IPutting {
public:
    static constexpr float TOLERANCE = 0.05f;             // below this accuracy a putt is perfect
    static constexpr float GREAT_SHOT_TOLERANCE = 0.15f;  // below this it is great
    static constexpr float MAX_PUTT_DIST_SCALE_FACTOR =
        0.75f;  // share of the way to the cup that can always be reached

    bool isTutorialMode() const { return tutorialMode; }
    void setTutorialMode(bool isTutorial);

    static PuttingShotType determinePuttingType(float power, float accuracy);  // whatever the power
    // How far off the middle still counts as straight. Beginners get more; for others it depends on the ball alone.
    struct DeadZone {
        bool isInside;
        float width;
    };
    DeadZone getDeadZoneInfo(float accuracyMod, float deadZoneAdditive) const;
    float getAdjustedAccuracyMod(float accuracyMod) const;
    float getStraightZone() const;  // accuracy up to which a putt starts straight

    void forceUpdateShotParameters();  // right before the launch
    virtual void updateAimingElements(bool recalculateShotArc);

    // -1 is no power, 0 is full power.
    void handlePowerChange(float power) override;
    void handleAccuracyChange(float accuracy, float minAccuracyDeadZone, float maxAccuracyDeadZone) override;
    void handleCurlChange(float) override {}
    void handlePuttingDirectionChange(const Vec3& direction) override;
    void launchBall(float power, float accuracy, float curl) override;

    float getAimDistance(float power) const { return (power + 1) * maxAimerDistInFeet; }
    float getNeedleSpeed() const override;

    void onEnterState() override;
    void update() override;

protected:
    void load() override;
    void shutDown(Leaving how) override;

    int userTrophies = 0;  // when the state was made

private:
    void placeAimer();
    void takePower();

    Ref<PuttingUI> puttingUI;
    bool tutorialMode = false;
    float newPowerMod = -1, newAccuracyMod = 0, maxAimerDistInFeet = 0;
    Vec3 puttingDirection{0};
    bool isDirty = false;  // the latest inputs are not shown yet
};

}
