/*
 * Shows the steps of the swing lesson with text boxes, a hand and a release sign. setState goes
 * through statManager, which has exitState clear the old step and enterState build the new one. A
 * hint borrows the DRAG_BALL step without its box.
 */
#include "play/ui/SwingTutorialController.h"

namespace Game {

static const ComponentClass<SwingTutorialController> swingTutorialControllerClass("SwingTutorialController");

void SwingTutorialController::describe(Fields<SwingTutorialController>& f) {
    f.inherit<ShotTutorial>();
    f("releaseHereRect", &SwingTutorialController::releaseHereRect);
    f("releaseHereFailedRect", &SwingTutorialController::releaseHereFailedRect);
    f("dragBallBox", &SwingTutorialController::dragBallBox);
    f("centerBallBox", &SwingTutorialController::centerBallBox);
    f("releaseBallBox", &SwingTutorialController::releaseBallBox);
}

void SwingTutorialController::mark(bool isNormal, bool isFailed) {
    releaseHereRect->setActive(isNormal);
    releaseHereFailedRect->setActive(isFailed);
}

void SwingTutorialController::enterState(SwingTutorialState newState) {
    using enum SwingTutorialState;
    mark(newState == RELEASE_BALL, newState == RELEASE_FAIL);
    if (newState == DRAG_BALL) appear(handAnimationGroup);
    if (newState == RELEASE_BALL || newState == RELEASE_FAIL) appear(releaseHereGroup);
    Ref<TutorialBox> box;
    // A hint leaves before lastTutorialBox is touched, so it does not alter the sound of a later
    // CENTER_BALL.
    if (isHintOnly) return;
    if (newState == DRAG_BALL) box = dragBallBox;
    if (newState == RELEASE_BALL) box = releaseBallBox;
    if (newState == CENTER_BALL) {
        box = centerBallBox;
        // Straight after the drag box the sound is neutral. After any other step, such as
        // RELEASE_BALL, it is the negative one.
        box->onEnterSFXClip = lastTutorialBox == dragBallBox ? "Golf_UI_FTUE_Neutral" : "Golf_UI_FTUE_Negative";
    }
    showBox(box);
    lastTutorialBox = box;
}

void SwingTutorialController::exitState(SwingTutorialState currentState, SwingTutorialState nextState,
                                        Promise<> exitPromise) {
    using enum SwingTutorialState;
    if (nextState == DRAG_BALL && currentState == CENTER_BALL) report("swing-bad-power", currentPower);
    if (nextState == DRAG_BALL && currentState == RELEASE_FAIL) report("swing-bad-accuracy", currentAccuracy);
    constexpr Seconds fadeOutTime{0.1};
    hideBox();
    disappear(handAnimationGroup, fadeOutTime);
    disappear(releaseHereGroup, fadeOutTime);
    turnOffReleaseBall();
    exitPromise.resolve();
}

void SwingTutorialController::toggleDragHint(bool isOn) {
    // Switching the hint off must not wipe out a later step, so it acts only while DRAG_BALL is
    // current.
    if (!isOn && statManager.currentState != SwingTutorialState::DRAG_BALL) return;
    // The flag is up only during setState, so enterState has to run within that call to see it.
    isHintOnly = isOn;
    setState(isOn ? SwingTutorialState::DRAG_BALL : SwingTutorialState::NONE);
    isHintOnly = false;
}

void SwingTutorialController::turnOffReleaseBall() {
    if (releaseBallBox->node().isActive()) releaseBallBox->hide();
    releaseHereRect->setActive(false);
}

}
