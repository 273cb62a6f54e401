/*
 * Turns the pull on the ball into the power, direction and accuracy of a putt, and keeps the
 * tutorial informed. The base classes run the gesture and call the overrides here: follow() passes
 * each pull on, pulled() reads the needle, and launch() fixes the accuracy and shoots.
 * `puttingHandler` is the current state and is set only between onEnterState() and onExitState(),
 * so the gesture needs an entered view. The tutorial or the later hint gets its suggested pull
 * from wayIntoCup().
 */
#include "play/ui/PuttingUI.h"

#include "core/AnalyticsServiceApi.h"
#include "core/math/MathUtil.h"
#include "engine/interface/Canvas.h"
#include "play/input/AimingArrow.h"
#include "play/input/Golfer.h"
#include "play/modes/ShotResults.h"
#include "play/states/PuttingState.h"
#include "play/ui/ShotTutorials.h"

namespace Game {

static const ComponentClass<PuttingUI> puttingUIClass("PuttingUI");

namespace {

constexpr float minAccuracyDeadZone = 0.02f, maxAccuracyDeadZone = 0.24f;
constexpr float longPutt = 50, shortPutt = 5;  // feet to the cup

}

void PuttingUI::created() {
    BallPullUI::created();
    puttingTutorialController = node().get<PuttingTutorialController>();
}

void PuttingUI::setTutorialMode(bool isTutorial) {
    puttingTutorialController->isTutorialMode = isTutorial;
    auto& results = ShotResultEvents::current().onShotResultsComplete;
    // Dropping the old subscription first keeps a second call from reporting the same putt twice.
    results.unsubscribe(this);
    if (!isTutorial) return;
    results.subscribe(this, [this](Ball& ball, HoleResult, const ShotResultEvents::Data&, int) {
        if (!ball.shotResultsData->isBallInCup) return;
        AnalyticsUtils::post(
            "ftue-step-complete",
            {{"WHAT", "putting-tutorial-complete"}, {"TRIES", puttingTutorialController->numTries}, {"MODE", "ftue"}});
    });
}

void PuttingUI::onEnterState() {
    SlingshotUI::onEnterState();
    puttPreviewSimResults = Preview::MISS;
    // The next lines use the handler without a test, so this view has to be entered with a
    // PuttingState.
    puttingHandler = dynamic_cast<PuttingState*>(gameState.get());
    if (aimingArrow) aimingArrow->setStraightZone(puttingHandler->getStraightZone());
    handleAccuracyChange(0);
    cancelPull();
}

void PuttingUI::onExitState() {
    BallPullUI::onExitState();
    puttingTutorialController->setState(PuttingTutorialState::NONE);
    puttingHandler = nullptr;
}

// --- the gesture

void PuttingUI::pullBegan() {
    puttingTutorialController->pullBegan(currentPull.power);
    SlingshotUI::pullBegan();
}

void PuttingUI::pull(const Vec2& start, const Vec2& now) {
    if (aimingArrow) aimingArrow->updateNeedleSpeedAttributes(*launcher);
    SlingshotUI::pull(start, now);
}

void PuttingUI::pulled(float, float) {
    // While the meter is not showing, the last accuracy stays, which is 0 after entry.
    if (aimingArrow && aimingArrow->accuracyMeterShowing()) handleAccuracyChange(aimingArrow->getAccuracy());
    const bool isStraight = std::abs(accuracy) <= puttingHandler->getStraightZone();
    puttingTutorialController->pulled(currentPull.power, puttPreviewSimResults, isStraight);
}

// A short putt needs a longer pull for the same power, a long putt a shorter one.
float PuttingUI::powerOf(float strength) const {
    if (strength <= MIN_PULLBACK_MAGNITUDE) return noPower;
    const float share = (strength - MIN_PULLBACK_MAGNITUDE) / (MAX_PULLBACK_MAGNITUDE - MIN_PULLBACK_MAGNITUDE),
                toHole = launcher->getBall()->distanceToHole();
    // Halfway through the range, the three curves add about 0.71, 0.5 and 0.13 to the least power:
    // beyond 50 feet, down to 5 feet, and nearer. Exactly 50 feet still counts as the middle case,
    // exactly 5 as the short one.
    if (toHole > longPutt) return minPowerInput + EasingUtil::easeOutSine(0, 1, share);
    if (toHole > shortPutt) return minPowerInput + EasingUtil::linear(0, 1, share);
    return minPowerInput + EasingUtil::easeInCirc(0, 1, share);
}

// The pull for a straight putt: straight away from the cup. A short one is about as far from too soft as from too hard.
Vec2 PuttingUI::wayIntoCup() const {
    constexpr float sureAim = 3, beyondCup = 3;  // times as far as the cup lies; feet
    constexpr int steps = 10;
    const float toHole = launcher->getBall()->distanceToHole(),
                wanted = puttingTutorialController->isTutorialMode ? toHole * sureAim
                                                                   : std::min(toHole * sureAim, toHole + beyondCup);
    float least = MIN_PULLBACK_MAGNITUDE, most = MAX_PULLBACK_MAGNITUDE;
    // Halves the range ten times, down to about a thousandth of it, which relies on a longer pull
    // never aiming shorter. `most` is the end that reaches the wanted distance; if no pull does,
    // it stays at the longest.
    for (int i = 0; i < steps; ++i) {
        const float pull = (least + most) / 2;
        (puttingHandler->getAimDistance(powerOf(pull)) < wanted ? least : most) = pull;
    }
    return {0, -most};
}

// A pull that was too short for a putt counts as a try. Later on, the player is shown how far to pull.
void PuttingUI::letGo() {
    // Stored before anything else, because startOver() leads to a report that contains this power.
    puttingTutorialController->currentPower = currentPull.power;
    SlingshotUI::letGo();
    if (!isReady()) return;
    // Finishing the delay, instead of killing it, brings the hint now and not after `hintTime`.
    dragHintTween.finish();
    puttingTutorialController->startOver();
}

void PuttingUI::follow(const Pull& next) {
    launcher->handlePowerChange(next.power);
    puttingHandler->handlePuttingDirectionChange(next.direction);
}

void PuttingUI::handleAccuracyChange(float newAccuracy) {
    accuracy = newAccuracy;
    launcher->handleAccuracyChange(accuracy, minAccuracyDeadZone, maxAccuracyDeadZone);
}

void PuttingUI::launch(const Pull& last) {
    if (aimingArrow) {
        // The needle's final place replaces the value of the last frame, and must do so before the
        // result is shown and the ball is launched with it.
        handleAccuracyChange(aimingArrow->stoppedAt());
        // A putt that goes straight in spite of its error counts as accurate.
        aimingArrow->showResult(
            PuttingState::determinePuttingType(last.power, puttingHandler->getAdjustedAccuracyMod(accuracy)));
    }
    // Stands between the final accuracy and the launch, so that the shot's parameters are renewed
    // with nothing left to change.
    puttingHandler->forceUpdateShotParameters();
    launcher->launchBall(last.power, accuracy, 0);
}

void PuttingUI::waitForFinger() {
    if (inReplayMode) return;
    // The tutorial shows the way at once. Other players see it only if they let `hintTime` pass,
    // and a replay gets neither.
    if (puttingTutorialController->isTutorialMode) return puttingTutorialController->waitForFinger(wayIntoCup());
    dragHintTween =
        callLater(this, hintTime, [this] { puttingTutorialController->showPull(wayIntoCup()); }).onRealTime();
}

void PuttingUI::stopTimers() {
    // Killing covers a hint that is still to come, hidePull() one that is already on the screen.
    dragHintTween.kill();
    puttingTutorialController->hidePull();
}

}
