/*
 * Leads a player through a putt with boxes, a hand and a ring, driven by a small state machine.
 * The putting view reports the steps of the gesture, these set a state, and the machine calls
 * exitState() and enterState() to swap what is seen. Boxes appear in tutorial mode alone; outside
 * it, showPull() and hidePull() use the hand and the release mark as a hint. `currentPower` is
 * kept along the way for the reports sent on leaving a state.
 */
#include "play/ui/PuttingTutorialController.h"

#include "engine/blueprint/States.h"
#include "play/modes/GameModeBaseDriver.h"

namespace Game {

static const ComponentClass<PuttingTutorialController> puttingTutorialControllerClass("PuttingTutorialController");

static constexpr Seconds tryAgainTime{3};

void PuttingTutorialController::describe(Fields<PuttingTutorialController>& f) {
    f.inherit<ShotTutorial>();
    f("ring", &PuttingTutorialController::ring);
    f("tryAgainBox", &PuttingTutorialController::tryAgainBox);
    f("dragBallBox", &PuttingTutorialController::dragBallBox);
    f("releaseBallBox", &PuttingTutorialController::releaseBallBox);
    f("tooMuchPowerBox", &PuttingTutorialController::tooMuchPowerBox);
}

void PuttingTutorialController::enterState(PuttingTutorialState newState) {
    using enum PuttingTutorialState;
    Ref<TutorialBox> box;
    switch (newState) {
        case NONE: break;
        // Only a stop on the way back to DRAG_BALL: startOver() passes through it so that leaving
        // DRAG_BALL counts as a try, while the box stays up.
        case DRAG_BALL_START: return;  // all stays as it is
        case DRAG_BALL:
            box = dragBallBox;
            appear(handAnimationGroup);
            if (isTutorialMode) appear(releaseHereGroup);
            break;
        case RELEASE_BALL:
            box = releaseBallBox;
            appear(releaseHereGroup);
            break;
        case TOO_MUCH_POWER:
            box = tooMuchPowerBox;
            box->onEnterSFXClip = "Golf_UI_FTUE_Negative";
            appear(releaseHereGroup);
            break;
        case TRY_AGAIN:
            box = tryAgainBox;
            tryAgainDelay = callLater(this, tryAgainTime, [this] { setState(DRAG_BALL); }).onRealTime();
            break;
    }
    // After a start over the same box is still there, and it is not shown a second time.
    if (isTutorialMode && box != currentTutorialBox) showBox(box);
}

static bool isInTutorial() {
    const auto* mode = GameModeManager::getCurrentGameMode();
    return mode && mode->kind() == GameModeKind::Tutorial;
}

void PuttingTutorialController::exitState(PuttingTutorialState currentState, PuttingTutorialState nextState,
                                          Promise<> exitPromise) {
    using enum PuttingTutorialState;
    const bool startsOver = currentState == DRAG_BALL && nextState == DRAG_BALL_START;
    if (isInTutorial()) {
        if (currentState == DRAG_BALL && nextState == NONE) report("putting-miss", currentPower);
        if (currentState == TOO_MUCH_POWER && nextState == NONE) report("putting-too-much-power", currentPower);
        if (startsOver) report("putting-too-little-power", currentPower);
    }
    // If the state is left before the three seconds are over, the delayed call would pull the
    // player back to DRAG_BALL.
    tryAgainDelay.kill();
    if (!startsOver && currentState != DRAG_BALL_START) hideBox();
    disappear(handAnimationGroup, Seconds(0));
    // During a tutorial pull the states change with the preview. The release mark stays through
    // these changes, so it does not vanish and return each time.
    const bool isPulling = nextState != NONE && nextState != TRY_AGAIN;
    if (!isTutorialMode || !isPulling) disappear(releaseHereGroup, Seconds(0));
    exitPromise.resolve();
}

void PuttingTutorialController::showMoment(bool isNow) { engine::setState(*ring, isNow ? "now" : ""); }

void PuttingTutorialController::waitForFinger(const Vec2& way) {
    showWay(way);
    setState(PuttingTutorialState::DRAG_BALL);
    showMoment(false);
    setBallHeld(false);
}

void PuttingTutorialController::pullBegan(float power) {
    currentPower = power;
    setState(isTutorialMode ? PuttingTutorialState::DRAG_BALL : PuttingTutorialState::NONE);
    if (isTutorialMode) setBallHeld(true);
}

void PuttingTutorialController::pulled(float power, Preview preview, bool isStraight) {
    using enum PuttingTutorialState;
    if (!isTutorialMode) return;
    // This runs in each frame, but a state is set only when the preview differs from the last one.
    // The ring below is updated every time, because the aim can go off straight while the preview
    // stays the same.
    if (std::exchange(lastPreview, preview) != preview) {
        currentPower = power;
        setState(preview == Preview::OVERSHOOT   ? TOO_MUCH_POWER
                 : preview == Preview::WILL_SINK ? RELEASE_BALL
                                                 : DRAG_BALL);
    }
    showMoment(preview == Preview::WILL_SINK && isStraight);
}

void PuttingTutorialController::startOver() {
    if (!isTutorialMode) return;
    setState(PuttingTutorialState::DRAG_BALL_START);
    setState(PuttingTutorialState::DRAG_BALL);
}

void PuttingTutorialController::showPull(const Vec2& way) {
    showWay(way);
    setState(PuttingTutorialState::DRAG_BALL);
    hideBox();
    // enterState() shows this mark by itself only in tutorial mode, so the hint has to add it.
    appear(releaseHereGroup);
}
void PuttingTutorialController::hidePull() {
    // The view calls this whenever it stops its timers, so the tutorial's own states must be left
    // alone.
    if (!isTutorialMode && statManager.currentState == PuttingTutorialState::DRAG_BALL)
        setState(PuttingTutorialState::NONE);
}

}
