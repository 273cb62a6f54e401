/*
 * Carries a mini golf shot from the pull on the ball to its launch, and turns the view around the
 * ball on the way. The interface maps pull strength to power, and turns side pulls and swipes into
 * rotations of the state's camera. On release it writes power and direction into the golfer's shot
 * set-up before it asks for the launch, because the launch itself takes neither. The camera is
 * requested anew at each entry and may be null, so its users check for it.
 */
#include "play/states/MiniGolfState.h"

#include "core/AnalyticsServiceApi.h"
#include "core/math/MathUtil.h"
#include "physics/shots/ShotDefault.h"
#include "play/input/AimingArrow.h"

namespace Game {

static const ComponentClass<MiniGolfState> miniGolfStateClass("MiniGolfState");
static const ComponentClass<MiniGolfUI> miniGolfUIClass("MiniGolfUI");

void MiniGolfState::load() { miniGolfUI = makeUI<MiniGolfUI>("MiniGolfUI"); }

void MiniGolfState::onEnterState() {
    PulledBallState::onEnterState();
    AnalyticsUtils::flushAnalytics();
    ball->node().setActive(true);
    miniGolfPuttingCamera =
        cameraMgr ? cameraMgr->CreateSequence<MiniGolfPuttCameraSequence>("MiniGolfPuttingCamera") : nullptr;
    if (miniGolfPuttingCamera) {
        // Object data that does not implement the checkpoint interface leaves the camera's target
        // as the sequence was made.
        if (auto* hole = dynamic_cast<IMiniGolfCheckpoints*>(objectData.get()))
            miniGolfPuttingCamera->targetTransform = hole->getFirstCheckpoint();
        miniGolfPuttingCamera->transitionType = CamTransitionType::FADEIN;
        startCamera(miniGolfPuttingCamera.get(), [] {});
    }
    if (miniGolfUI) miniGolfUI->enterState(*this);
}

void MiniGolfState::manualRotate(float degrees) {
    if (miniGolfPuttingCamera)
        miniGolfPuttingCamera->rotateAroundPoint(degrees, ball->position(),
                                                 ball->position() + up * MiniGolfView::lookAbove);
}

void MiniGolfState::forceUpdateShotParameters(float power, const Vec3& direction) {
    auto& setup = *golfer->shotSetupData;
    setup.playerParameters.power = power;
    // The direction goes only into a ShotDefault; with another kind of shot, or none, just the
    // power is written.
    if (auto* shot = dynamic_cast<ShotDefault*>(setup.shot.get())) shot->updateDir(direction);
}

void MiniGolfState::launchBall(float, float, float) {
    // The arguments go unused: power is already in the set-up, and clearing the push aside makes
    // the ball start straight whatever an earlier shot left there.
    golfer->shotSetupData->playerParameters.pushPull = 0;
    if (miniGolfPuttingCamera) miniGolfPuttingCamera->stopTransparencyChecker();
    raiseDoneEvent();  // last: the mode may leave this state at once
}

// --- its interface

namespace {

constexpr float leastTurningPull = 30;                 // units
constexpr float turnPerDegree = 42, fastestTurn = 90;  // degrees a second, by how far the pull is past the limit
constexpr float turnPerUnit = 1 / 30.0f;               // degrees, by a swipe

}

MiniGolfState& MiniGolfUI::state() const { return static_cast<MiniGolfState&>(*gameState); }

void MiniGolfUI::onEnterState() {
    SlingshotUI::onEnterState();
    lastSwipe.reset();
    if (aimingArrow) aimingArrow->setStraightZone(1);
    cancelPull();
}

float MiniGolfUI::powerOf(float strength) const {
    // Exactly 20 units still count as no power. Above that the curve climbs fastest at the start:
    // halfway to the maximum gives about 0.71, not 0.5.
    if (strength <= MIN_PULLBACK_MAGNITUDE) return noPower;
    return EasingUtil::easeOutSine(
        0, 1, (strength - MIN_PULLBACK_MAGNITUDE) / (MAX_PULLBACK_MAGNITUDE - MIN_PULLBACK_MAGNITUDE));
}

void MiniGolfUI::pulled(float strength, float angle) {
    const float past = std::abs(angle) - PULLBACK_ANGLE_LIMIT;
    // One degree past the limit turns the view by 42 degrees a second, and from about 2.1 degrees
    // on the cap of 90 holds. The frame time keeps the speed independent of the frame rate, and
    // the view turns against the sign of the angle.
    if (past > 0 && strength > leastTurningPull)
        state().manualRotate(-std::copysign(std::min(past * turnPerDegree, fastestTurn), angle) * world().time.delta);
}

void MiniGolfUI::update() {
    SlingshotUI::update();
    const std::optional<Vec2> swipe = isReady() && !inReplayMode ? finger() : std::nullopt;
    // Needs a place from the frame before, so the first frame of a touch turns nothing and the
    // view does not jump. A swipe of 30 units makes one degree.
    if (swipe && lastSwipe) state().manualRotate((lastSwipe->x - swipe->x) * turnPerUnit);
    // Stored even when empty, so that lifting the finger ends the swipe.
    lastSwipe = swipe;
}

void MiniGolfUI::launch(const Pull& last) {
    state().forceUpdateShotParameters(last.power, last.direction);
    launcher->launchBall(last.power, 0, 0);
}

}
