#pragma once
#include "play/ui/ShotTutorial.h"
#include "ui/views/UIStateTransition.h"

namespace Game {

enum class PuttingTutorialState { NONE, DRAG_BALL_START, DRAG_BALL, RELEASE_BALL, TOO_MUCH_POWER, TRY_AGAIN };

// Leads through the first putt; the putt's interface says where the player is.
class PuttingTutorialController : public ShotTutorial, public IUIStateTransition<PuttingTutorialState> {
public:
    bool isTutorialMode = false;  // only then it speaks

    void setState(PuttingTutorialState state) { statManager.setState(state); }
    void toggleDragHint(bool isOn);  // the hand alone
    void showMoment(bool isNow);     // the ring says when to let go, too

    void exitState(PuttingTutorialState currentState, PuttingTutorialState nextState, Promise<> exitPromise) override;
    void enterState(PuttingTutorialState newState) override;
    void cleanupStateTransition() override {}
    static void describe(Fields<PuttingTutorialController>& f);

private:
    Ref<Node> ring;
    Ref<TutorialBox> tryAgainBox, dragBallBox, releaseBallBox, tooMuchPowerBox;
    Tween tryAgainDelay;
    UIStateTransition<PuttingTutorialState> statManager{*this};
};

}
