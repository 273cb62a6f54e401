#pragma once
#include "play/ui/ShotTutorial.h"
#include "ui/views/UIStateTransition.h"

namespace Game {

enum class PuttingTutorialState { NONE, DRAG_BALL_START, DRAG_BALL, RELEASE_BALL, TOO_MUCH_POWER, TRY_AGAIN };

// Guides a new player through the first putt. The putt's interface tells it how far the player has come.
class PuttingTutorialController : public ShotTutorial, public IUIStateTransition<PuttingTutorialState> {
public:
    bool isTutorialMode = false;  // without it, it says nothing

    void setState(PuttingTutorialState state) { statManager.setState(state); }
    void showPull(const Vec2& way);  // by the hand and the ring alone
    void hidePull();
    void showMoment(bool isNow);  // the ring, too, says when to let go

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
