/*
 * Leads a new player through the first swing and the first putt as state machines over shared
 * signs and boxes. A call to setState goes through the statManager to exitState, which reports
 * failed tries and clears the old step, and to enterState, which shows the new one. The shared
 * base fades the signs, moves the hand and remembers the current box. The putt's steps turn power
 * and preview into states, while the swing is given its states from outside. Values that exitState
 * reports, such as currentPower, must be set before the state changes.
 */
#include "play/ui/ShotTutorials.h"

#include "core/AnalyticsServiceApi.h"
#include "engine/blueprint/States.h"
#include "engine/tween/MotionSetting.h"
#include "play/modes/GameModeBaseDriver.h"

namespace Game {

static const ComponentClass<SwingTutorialController> swingTutorialControllerClass("SwingTutorialController");
static const ComponentClass<PuttingTutorialController> puttingTutorialControllerClass("PuttingTutorialController");
static constexpr Seconds handTime{1.6}, tryAgainTime{3};

void ShotTutorial::describe(Fields<ShotTutorial>& f) {
    f("handAnimationGroup", &ShotTutorial::handAnimationGroup);
    f("releaseHereGroup", &ShotTutorial::releaseHereGroup);
    f("hand", &ShotTutorial::hand);
    f.optional("handWay", &ShotTutorial::handWay);
}

// A hand already on its way keeps to its running tween; the new way takes effect when moveHand
// starts it again, so call this before the hand appears.
void ShotTutorial::showWay(const Vec2& way) {
    handWay = way;
    Element::on(releaseHereGroup->node()).setAnchoredPosition(way);
}

void ShotTutorial::setBallHeld(bool isHeld) {
    constexpr Seconds fadeOutTime{0.1};
    isBallHeld = isHeld;
    if (isHeld)
        disappear(handAnimationGroup, fadeOutTime);
    else
        appear(handAnimationGroup);
}

void ShotTutorial::appear(const Ref<CanvasGroup>& sign) {
    // Only the hand is held back while the player has the ball; the release sign may still appear.
    if (isBallHeld && sign == handAnimationGroup) return;
    sign->node().setActive(true);
    sign->fadeTo(1, fadeInTime);
    if (sign == handAnimationGroup) moveHand();
}

// The node stays active until the fade is over. A sign that is already inactive is skipped, so
// this can be called for signs that were not shown.
void ShotTutorial::disappear(const Ref<CanvasGroup>& sign, Seconds duration) {
    if (!sign->node().isActive()) return;
    Tween fade = sign->fadeTo(0, duration).onComplete([sign] { sign->node().setActive(false); });
    if (duration == Seconds(0)) fade.finish();
}

void ShotTutorial::moveHand() {
    handTween.kill();
    // With reduced motion the hand rests at the end of the way, where the ball should be let go.
    if (world().part<MotionSetting>().isReduced()) return hand->setAnchoredPosition(handWay);
    handTween = tween(hand.get(), Vec2(0), handWay, handTime,
                      [this](Vec2 way) {
                          hand->setAnchoredPosition(way);
                          if (!handAnimationGroup->node().isActive()) handTween.kill();
                      })
                    .ease(Ease::inOutCubic)
                    .loops(-1)
                    .onRealTime();
}

// Does not hide the box before it, so hideBox has to come first where one is open. An empty box
// just clears the current one.
void ShotTutorial::showBox(const Ref<TutorialBox>& box) {
    currentTutorialBox = box;
    if (box) box->show();
}

void ShotTutorial::hideBox() {
    if (currentTutorialBox) currentTutorialBox->hide();
    currentTutorialBox = nullptr;
}

void ShotTutorial::report(const char* what, float how) {
    AnalyticsUtils::post("ftue-step-info", {{"WHAT", what}, {"HOW", how}, {"TRIES", numTries}, {"MODE", "ftue"}});
    ++numTries;
}

// --- the first full swing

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
    // The normal look goes with RELEASE_BALL and the failed look with RELEASE_FAIL; in other
    // states both are off.
    mark(newState == RELEASE_BALL, newState == RELEASE_FAIL);
    if (newState == DRAG_BALL) appear(handAnimationGroup);
    if (newState == RELEASE_BALL || newState == RELEASE_FAIL) appear(releaseHereGroup);
    Ref<TutorialBox> box;
    // A hint shows the hand without any box, and lastTutorialBox keeps its value.
    if (isHintOnly) return;
    if (newState == DRAG_BALL) box = dragBallBox;
    if (newState == RELEASE_BALL) box = releaseBallBox;
    if (newState == CENTER_BALL) {
        box = centerBallBox;
        // Coming from the drag step, the sound is neutral, as nothing went wrong yet. After
        // RELEASE_BALL, or a step without a box, it is the negative one.
        box->onEnterSFXClip = lastTutorialBox == dragBallBox ? "Golf_UI_FTUE_Neutral" : "Golf_UI_FTUE_Negative";
    }
    showBox(box);
    lastTutorialBox = box;
}

void SwingTutorialController::exitState(SwingTutorialState currentState, SwingTutorialState nextState,
                                        Promise<> exitPromise) {
    using enum SwingTutorialState;
    // Going back to DRAG_BALL marks a failed try: from CENTER_BALL the power was wrong, from
    // RELEASE_FAIL the accuracy.
    if (nextState == DRAG_BALL && currentState == CENTER_BALL) report("swing-bad-power", currentPower);
    if (nextState == DRAG_BALL && currentState == RELEASE_FAIL) report("swing-bad-accuracy", currentAccuracy);
    constexpr Seconds fadeOutTime{0.1};
    hideBox();
    disappear(handAnimationGroup, fadeOutTime);
    disappear(releaseHereGroup, fadeOutTime);
    turnOffReleaseBall();
    // Resolved at once, without waiting for the fades, which go on for 0.1 seconds.
    exitPromise.resolve();
}

void SwingTutorialController::toggleDragHint(bool isOn) {
    // Switching the hint off must not end a later step of the swing.
    if (!isOn && statManager.currentState != SwingTutorialState::DRAG_BALL) return;
    isHintOnly = isOn;
    setState(isOn ? SwingTutorialState::DRAG_BALL : SwingTutorialState::NONE);
    // The flag holds only during the call to setState, so enterState sees it only if it runs
    // before that returns. An exit that waited for its fades would break this.
    isHintOnly = false;
}

void SwingTutorialController::turnOffReleaseBall() {
    if (releaseBallBox->node().isActive()) releaseBallBox->hide();
    releaseHereRect->setActive(false);
}

// --- the first putt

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
        // Together with exitState, this keeps the open box through a restart: DRAG_BALL to
        // DRAG_BALL_START and back leaves dragBallBox in place, and the comparison at the end does
        // not show it a second time.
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
            // Goes back to dragging after 3 seconds, unless another state comes first: exitState
            // kills the delay.
            tryAgainDelay = callLater(this, tryAgainTime, [this] { setState(DRAG_BALL); }).onRealTime();
            break;
    }
    if (isTutorialMode && box != currentTutorialBox) showBox(box);
}

static bool isInTutorial() {
    const auto* mode = GameModeManager::getCurrentGameMode();
    return mode && mode->kind() == GameModeKind::Tutorial;
}

// Failed tries are reported only in the tutorial's game mode, which is a separate condition from
// isTutorialMode. Leaving DRAG_BALL for NONE is a miss, and leaving it for DRAG_BALL_START is too
// little power.
void PuttingTutorialController::exitState(PuttingTutorialState currentState, PuttingTutorialState nextState,
                                          Promise<> exitPromise) {
    using enum PuttingTutorialState;
    const bool startsOver = currentState == DRAG_BALL && nextState == DRAG_BALL_START;
    if (isInTutorial()) {
        if (currentState == DRAG_BALL && nextState == NONE) report("putting-miss", currentPower);
        if (currentState == TOO_MUCH_POWER && nextState == NONE) report("putting-too-much-power", currentPower);
        if (startsOver) report("putting-too-little-power", currentPower);
    }
    tryAgainDelay.kill();
    if (!startsOver && currentState != DRAG_BALL_START) hideBox();
    // Gone without a fade, so that enterState can show the hand afresh.
    disappear(handAnimationGroup, Seconds(0));
    // In tutorial mode the ring stays through the steps of a pull, for instance from RELEASE_BALL
    // to TOO_MUCH_POWER. It goes with NONE and TRY_AGAIN. Outside that mode it goes with each
    // change.
    const bool isPulling = nextState != NONE && nextState != TRY_AGAIN;
    if (!isTutorialMode || !isPulling) disappear(releaseHereGroup, Seconds(0));
    exitPromise.resolve();
}

// The engine's function needs its full name here, because the class has a setState of its own.
void PuttingTutorialController::showMoment(bool isNow) { engine::setState(*ring, isNow ? "now" : ""); }

void PuttingTutorialController::waitForFinger(const Vec2& way) {
    showWay(way);
    setState(PuttingTutorialState::DRAG_BALL);
    showMoment(false);
    // Needed although DRAG_BALL shows the hand: if the ball was still marked as held, appear
    // refused it.
    setBallHeld(false);
}

void PuttingTutorialController::pullBegan(float power) {
    currentPower = power;
    // Outside tutorial mode the first touch ends the hint, so the player pulls without hand or
    // ring.
    setState(isTutorialMode ? PuttingTutorialState::DRAG_BALL : PuttingTutorialState::NONE);
    if (isTutorialMode) setBallHeld(true);
}

void PuttingTutorialController::pulled(float power, Preview preview, bool isStraight) {
    using enum PuttingTutorialState;
    if (!isTutorialMode) return;
    // Called in each frame, but the state changes only with the outcome. currentPower is therefore
    // the power at the last change, not that of the last frame.
    if (std::exchange(lastPreview, preview) != preview) {
        currentPower = power;
        setState(preview == Preview::OVERSHOOT   ? TOO_MUCH_POWER
                 : preview == Preview::WILL_SINK ? RELEASE_BALL
                                                 : DRAG_BALL);
    }
    // Updated in each frame, since the direction can become straight while the outcome stays the
    // same.
    showMoment(preview == Preview::WILL_SINK && isStraight);
}

void PuttingTutorialController::startOver() {
    if (!isTutorialMode) return;
    // The detour through DRAG_BALL_START lets exitState report the short pull before dragging
    // begins again.
    setState(PuttingTutorialState::DRAG_BALL_START);
    setState(PuttingTutorialState::DRAG_BALL);
}

void PuttingTutorialController::showPull(const Vec2& way) {
    showWay(way);
    setState(PuttingTutorialState::DRAG_BALL);
    hideBox();
    // The ring is shown here because enterState does that for DRAG_BALL only in tutorial mode.
    appear(releaseHereGroup);
}
void PuttingTutorialController::hidePull() {
    // Only the dragging hint is taken away; a tutorial in progress is left as it is.
    if (!isTutorialMode && statManager.currentState == PuttingTutorialState::DRAG_BALL)
        setState(PuttingTutorialState::NONE);
}

}
