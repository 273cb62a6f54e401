#pragma once
#include "play/input/PuttPreviewLineController.h"
#include "play/ui/ShotTutorial.h"
#include "ui/views/UIStateTransition.h"

namespace Game {

enum class PuttingTutorialState { NONE, DRAG_BALL_START, DRAG_BALL, RELEASE_BALL, TOO_MUCH_POWER, TRY_AGAIN };

// Guides a new player through the first putt. The putt's interface tells it how far the player has come.
class PuttingTutorialController : public ShotTutorial, public IUIStateTransition<PuttingTutorialState> {
public:
    using Preview = PuttPreviewLineController::PuttPreviewSimResults;

    bool isTutorialMode = false;  // without it, it says nothing

    void setState(PuttingTutorialState state) { statManager.setState(state); }

    // --- the steps of a putt
    void waitForFinger(const Vec2& way);  // that the ball should be pulled
    void pullBegan(float power);
    void pulled(float power, Preview preview, bool isStraight);  // in each frame
    void startOver();                                            // after a pull that was too short

    // --- later on, for players who hesitate
    void showPull(const Vec2& way);  // by the hand and the ring alone
    void hidePull();

    void exitState(PuttingTutorialState currentState, PuttingTutorialState nextState, Promise<> exitPromise) override;
    void enterState(PuttingTutorialState newState) override;
    void cleanupStateTransition() override {}
    static void describe(Fields<PuttingTutorialController>& f);

private:
    void showMoment(bool isNow);  // the ring, too, says when to let go

    Ref<Node> ring;
    Ref<TutorialBox> tryAgainBox, dragBallBox, releaseBallBox, tooMuchPowerBox;
    Tween tryAgainDelay;
    Preview lastPreview = Preview::MISS;
    UIStateTransition<PuttingTutorialState> statManager{*this};
};

}
