#pragma once
#include "play/input/BallDragController.h"
#include "play/input/HeldInput.h"
#include "play/input/PuttPreviewLineController.h"
#include "play/ui/BallPullUI.h"

namespace Game {

class AimingArrow;
class PuttPullBackLine;
class PuttingTutorialController;

// A putt as with a slingshot: the ball is pulled back from where it shall go, and further for more power. Once that is
// enough, the arrow on the green shows the way and swings the needle of the accuracy.
//
// Power goes from -1 to 0; up to -1 there is no putt.
class PuttingUI : public BallPullUI {
public:
    static constexpr float minPowerInput = -1;
    static constexpr float MIN_PULLBACK_MAGNITUDE = 120, MAX_PULLBACK_MAGNITUDE = 470;  // where power begins and ends
    static constexpr float PULLBACK_ANGLE_LIMIT = 70;  // degrees away from straight down

    using Preview = PuttPreviewLineController::PuttPreviewSimResults;
    Preview puttPreviewSimResults = Preview::MISS;  // written by the state

    void setTutorialMode(bool isTutorial);
    void updateNeedleAttributes(const NeedleAttributesUpdateEvent& event) override;
    void updateNeedlePosition(const NeedlePositionUpdateEvent& event) override;

    void created() override;
    static void describe(Fields<PuttingUI>& f) { f.inherit<BallPullUI>(); }

protected:
    void onEnterState() override;
    void onExitState() override;
    void pullBegan() override;
    void pull(const Vec2& start, const Vec2& now) override;
    void pullEnded() override;
    void letGo() override;
    void cancelPull() override;
    void waitForFinger() override;
    void stopTimers() override;
    bool isNeedleActive() const override;

private:
    struct Pull {
        float power = noPower;
        Vec3 direction{0};  // of the course, as long as the ball is pulled
    };

    float powerOf(float strength) const;
    void handlePowerAndPuttDirectionChange(const Pull& next);
    void handleAccuracyChange(float accuracy);
    void showAim(bool isShown);
    void followInTutorial();
    void launchBall(const Pull& last);

    IPutting* puttingHandler = nullptr;  // the entered state
    Ref<PuttingTutorialController> puttingTutorialController;
    Ref<AimingArrow> aimingArrow;  // the golfer's
    Ref<PuttPullBackLine> pullBackLine;
    std::optional<BallDragController> ballDragController;  // while the ball is pulled
    Pull currentPull;
    HeldInput<Pull> heldPulls;  // by game time
    float accuracy = 0;
    bool isTutorialMode = false;
    Preview prevPuttPreviewSimResults = Preview::MISS;
    Tween dragHintTween;
};

}
