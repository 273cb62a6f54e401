#include "play/ui/PuttingUI.h"

#include "core/AnalyticsServiceApi.h"
#include "core/math/MathUtil.h"
#include "engine/interface/Canvas.h"
#include "play/input/AimingArrow.h"
#include "play/input/Golfer.h"
#include "play/input/PuttPullBackLine.h"
#include "play/states/PuttingState.h"
#include "play/ui/PuttingTutorialController.h"

namespace Game {

static const ComponentClass<PuttingUI> puttingUIClass("PuttingUI");

namespace {

constexpr float fullWeightBelow = 150;  // units; a pull that ends less far below its beginning counts for less
constexpr float minAccuracyDeadZone = 0.02f, maxAccuracyDeadZone = 0.24f;
constexpr float longPutt = 50, shortPutt = 5;  // feet to the cup
constexpr double puttHeldBefore = 0.1;         // seconds before the ball is let go: that is how it rolls

}

void PuttingUI::created() {
    BallPullUI::created();
    puttingTutorialController = node().get<PuttingTutorialController>();
}

void PuttingUI::setTutorialMode(bool isTutorial) {
    isTutorialMode = isTutorial;
    puttingTutorialController->isTutorialMode = isTutorial;
}

void PuttingUI::onEnterState() {
    BallPullUI::onEnterState();
    puttPreviewSimResults = Preview::MISS;
    puttingHandler = dynamic_cast<IPutting*>(gameState.get());
    aimingArrow = launcher->getGolfer()->aimingArrow;
    pullBackLine = launcher->getGolfer()->pullBackLine;
    if (aimingArrow) {
        aimingArrow->onEnterState(*launcher, inReplayMode);
        aimingArrow->setStraightZone(static_cast<PuttingState&>(*gameState).getStraightZone());
    }
    handleAccuracyChange(0);
    cancelPull();
}

void PuttingUI::onExitState() {
    const Ball* ball = launcher->getBall();
    BallPullUI::onExitState();
    if (isTutorialMode && ball && ball->shotResultsData->isBallInCup)
        AnalyticsUtils::post(
            "ftue-step-complete",
            {{"WHAT", "putting-tutorial-complete"}, {"TRIES", puttingTutorialController->numTries}, {"MODE", "ftue"}});
    puttingTutorialController->setState(PuttingTutorialState::NONE);
    puttingHandler = nullptr;
}

// --- the gesture

void PuttingUI::pullBegan() {
    puttingTutorialController->currentPower = currentPull.power;
    puttingTutorialController->setState(isTutorialMode ? PuttingTutorialState::DRAG_BALL : PuttingTutorialState::NONE);
    heldPulls.clear();
    ballDragController.emplace(*launcher->getBall());
}

void PuttingUI::pull(const Vec2& start, const Vec2& now) {
    if (aimingArrow) aimingArrow->updateNeedleSpeedAttributes(*launcher);
    const Canvas* canvas = meter->canvas();
    if (!canvas) return;
    const Vec2 way = now - start;
    const float length = glm::length(way), angle = length > 0 ? arcTangent2(way.x, -way.y) * toDegrees : 0;
    Vec2 place = length > MAX_PULLBACK_MAGNITUDE ? way * (MAX_PULLBACK_MAGNITUDE / length) : way;
    const float strength = glm::length(place) * std::clamp(-way.y / fullWeightBelow, 0.0f, 1.0f);
    if (std::abs(angle) > PULLBACK_ANGLE_LIMIT)
        place = MathUtil::Rotate({0, -strength}, std::copysign(PULLBACK_ANGLE_LIMIT, angle));
    ball->element().setAnchoredPosition(place);

    const Vec2 onCanvas(meter->node().toWorld(Vec3(place, 0)));
    ballDragController->updateGrabBallPosition(*canvas, onCanvas, BallDragController::On::Ground);
    const Vec3 real = ballDragController->getRealBallPosition(), grab = ballDragController->getGrabBallPosition();
    const Pull next{powerOf(strength), real - grab};
    if (pullBackLine) pullBackLine->setPositions(real, grab);
    if (aimingArrow) aimingArrow->setDirection(next.direction, std::min(std::abs(angle) / PULLBACK_ANGLE_LIMIT, 1.0f));
    showAim(next.power >= minPowerInput);
    handlePowerAndPuttDirectionChange(next);
    if (isTutorialMode) followInTutorial();
    if (aimingArrow && aimingArrow->accuracyMeterShowing()) handleAccuracyChange(aimingArrow->getAccuracy());
}

// Short putts want a longer way for the same power, long ones a shorter.
float PuttingUI::powerOf(float strength) const {
    if (strength <= MIN_PULLBACK_MAGNITUDE) return noPower;
    const float share = (strength - MIN_PULLBACK_MAGNITUDE) / (MAX_PULLBACK_MAGNITUDE - MIN_PULLBACK_MAGNITUDE),
                toHole = launcher->getBall()->distanceToHole();
    if (toHole > longPutt) return minPowerInput + EasingUtil::easeOutSine(0, 1, share);
    if (toHole > shortPutt) return minPowerInput + EasingUtil::linear(0, 1, share);
    return minPowerInput + EasingUtil::easeInCirc(0, 1, share);
}

void PuttingUI::showAim(bool isShown) {
    if (aimingArrow) aimingArrow->displayAccuracyMeter(isShown);
    if (pullBackLine) pullBackLine->displayPullBackLine(isShown);
}

void PuttingUI::followInTutorial() {
    if (std::exchange(prevPuttPreviewSimResults, puttPreviewSimResults) == puttPreviewSimResults) return;
    puttingTutorialController->currentPower = currentPull.power;
    puttingTutorialController->setState(
        puttPreviewSimResults == Preview::OVERSHOOT   ? PuttingTutorialState::TOO_MUCH_POWER
        : puttPreviewSimResults == Preview::WILL_SINK ? PuttingTutorialState::RELEASE_BALL
                                                      : PuttingTutorialState::DRAG_BALL);
}

void PuttingUI::handlePowerAndPuttDirectionChange(const Pull& next) {
    constexpr float samePower = 1e-6f, sameDirection = 1e-5f;
    if (std::abs(next.power - currentPull.power) < samePower &&
        glm::distance(next.direction, currentPull.direction) < sameDirection)
        return;
    currentPull = next;
    heldPulls.push(next, world().time.game);
    launcher->handlePowerChange(next.power);
    puttingHandler->handlePuttingDirectionChange(next.direction);
}

void PuttingUI::handleAccuracyChange(float newAccuracy) {
    accuracy = newAccuracy;
    launcher->handleAccuracyChange(accuracy, minAccuracyDeadZone, maxAccuracyDeadZone);
}

void PuttingUI::letGo() {
    const std::optional<Pull> last = heldPulls.at(world().time.game - puttHeldBefore);
    if (last && last->power > minPowerInput && currentPull.power > minPowerInput)
        launchBall(*last);
    else
        cancelPull();
}

void PuttingUI::pullEnded() {
    showAim(false);
    ballDragController.reset();
}

void PuttingUI::launchBall(const Pull& last) {
    if (!inReplayMode && aimingArrow) aimingArrow->stopNeedle();
    endPull();
    close();
    launcher->handlePowerChange(last.power);
    puttingHandler->handlePuttingDirectionChange(last.direction);
    static_cast<PuttingState&>(*gameState).forceUpdateShotParameters();
    launcher->launchBall(last.power, accuracy, 0);  // last: the mode may leave the state at once
}

void PuttingUI::cancelPull() {
    endPull();
    stopTimers();
    currentPull = {};
    launcher->handlePowerChange(noPower);
    bringBallBack(Meanwhile::TakeAgain);
    waitForFinger();
}

void PuttingUI::waitForFinger() {
    if (inReplayMode) return;
    if (isTutorialMode) return puttingTutorialController->setState(PuttingTutorialState::DRAG_BALL);
    dragHintTween = callLater(this, hintTime, [this] { puttingTutorialController->toggleDragHint(true); }).onRealTime();
}

void PuttingUI::stopTimers() {
    dragHintTween.kill();
    if (!isTutorialMode) puttingTutorialController->toggleDragHint(false);
}

bool PuttingUI::isNeedleActive() const { return aimingArrow && aimingArrow->isNeedleActive(); }
void PuttingUI::updateNeedleAttributes(const NeedleAttributesUpdateEvent& event) {
    if (aimingArrow) aimingArrow->updateNeedleAttributes(event);
}
void PuttingUI::updateNeedlePosition(const NeedlePositionUpdateEvent& event) {
    if (aimingArrow) aimingArrow->updateNeedlePosition(event);
}

}
