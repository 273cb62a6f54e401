#pragma once
#include "play/ui/ShotTutorial.h"
#include "ui/views/UIStateTransition.h"

namespace Game {

enum class SwingTutorialState { NONE, DRAG_BALL, CENTER_BALL, RELEASE_BALL, RELEASE_FAIL };

// Guides a new player through the first full swing. The swing's interface tells it how far the player has come.
class SwingTutorialController : public ShotTutorial, public IUIStateTransition<SwingTutorialState> {
public:
    float currentAccuracy = 0;

    void setState(SwingTutorialState state) { statManager.setState(state); }
    void toggleDragHint(bool isOn);  // shows the hand alone
    void turnOffReleaseBall();

    void exitState(SwingTutorialState currentState, SwingTutorialState nextState, Promise<> exitPromise) override;
    void enterState(SwingTutorialState newState) override;
    void cleanupStateTransition() override {}
    static void describe(Fields<SwingTutorialController>& f);

private:
    void mark(bool isNormal, bool isFailed);

    Ref<Node> releaseHereRect, releaseHereFailedRect;  // the two looks of the sign
    Ref<TutorialBox> dragBallBox, centerBallBox, releaseBallBox, lastTutorialBox;
    bool isHintOnly = false;
    UIStateTransition<SwingTutorialState> statManager{*this};
};

}
