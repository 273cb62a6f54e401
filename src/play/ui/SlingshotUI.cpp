/*
 * Turns the pull of a finger into a power and a direction for the ball. wayOf limits the pull on
 * the canvas, and pullOf carries it over to the course, where the direction runs from the held
 * ball to the real one. pull draws the result and passes changes to follow, with currentPull as
 * the last one passed on. letGo works it out again for a slightly earlier place and either
 * launches or cancels. All this needs the ballDragController, which pullBegan creates and
 * pullEnded removes.
 */
#include "play/ui/SlingshotUI.h"

#include "camera/GolfCameraManager.h"
#include "core/math/MathUtil.h"
#include "engine/physics/PhysicsScene.h"
#include "physics/ball/Ball.h"
#include "physics/ground/GolfGameLayers.h"
#include "play/input/AimingArrow.h"
#include "play/input/Golfer.h"
#include "play/ui/ScreenPlaces.h"

namespace Game {

namespace {

constexpr float farthest = 100;         // feet from the eye
constexpr float fullWeightBelow = 150;  // units; a pull that ends less than that below its beginning counts for less
constexpr double puttHeldBefore = 0.1;  // the putt counts as it was that many seconds before the ball was let go

}

// The held ball starts at the real one, so the direction has no length until a place on the course
// is found.
BallDragController::BallDragController(Ball& realBall) : realBall(realBall), grabBall(realBall.position()) {}

Vec3 BallDragController::getRealBallPosition() const { return realBall ? realBall->position() : grabBall; }

// If there is no ball, no camera or no ground to be found, the held ball stays at its last place.
void BallDragController::updateGrabBallPosition(const Canvas& canvas, const Vec2& canvasPoint, On on) {
    const Camera* camera = GolfCameraManager::filming();
    if (!realBall || !camera) return;
    const Ray ray = camera->ray(screenPoint(canvas, canvasPoint));
    const float down = -ray.direction.y;
    // This also keeps the divisions by down away from zero.
    if (down <= Ball::EPSILON) return;  // the sky
    if (on == On::Level) {
        // The point where the ray reaches the height of the ball: from height 10 to height 2 with
        // down at 0.5, that is 16 along the ray.
        grabBall = ray.at((ray.origin.y - realBall->position().y) / down);
        return;
    }
    ColliderHit hit;
    auto& scene = World::current().part<PhysicsScene>();
    scene.refresh();
    if (!scene.rayCast(ray.origin, ray.direction, farthest, GolfGameLayers::ballPlacement(), hit)) return;
    // The ball's middle is as high above the ground as that of the real ball, so both are in line with
    // what lies between them.
    grabBall =
        hit.point - ray.direction * (realBall->getYOffsetToPlaceBall(realBall->currentTerrainUnderBall()) / down);
}

void SlingshotUI::onEnterState() {
    BallPullUI::onEnterState();
    aimingArrow = launcher->getGolfer()->aimingArrow;
    pullBackLine = launcher->getGolfer()->pullBackLine;
    if (aimingArrow) aimingArrow->onEnterState(*launcher, inReplayMode);
}

void SlingshotUI::pullBegan() { ballDragController.emplace(*launcher->getBall()); }

// The angle is 0 for a pull straight down and positive to the right. It is returned without a
// limit, so users must cap it themselves, as pull does for the arrow.
SlingshotUI::Way SlingshotUI::wayOf(const Vec2& start, const Vec2& now) const {
    const Vec2 way = now - start;
    const float length = glm::length(way), angle = length > 0 ? arcTangent2(way.x, -way.y) * toDegrees : 0;
    Vec2 place = length > MAX_PULLBACK_MAGNITUDE ? way * (MAX_PULLBACK_MAGNITUDE / length) : way;
    // A pull of 75 units straight down counts half and has strength 37.5; from 150 down it counts
    // in full. A pull sideways or upward has none.
    const float strength = glm::length(place) * std::clamp(-way.y / fullWeightBelow, 0.0f, 1.0f);
    // Beyond the limit the ball is placed at the limiting angle on the same side, only as far out
    // as the strength.
    if (std::abs(angle) > PULLBACK_ANGLE_LIMIT)
        place = MathUtil::Rotate({0, -strength}, std::copysign(PULLBACK_ANGLE_LIMIT, angle));
    return {place, strength, angle};
}

std::optional<SlingshotUI::Pull> SlingshotUI::pullOf(const Way& way) {
    const Canvas* canvas = meter->canvas();
    if (!canvas || !ballDragController) return {};
    const Vec2 onCanvas(meter->node().toWorld(Vec3(way.place, 0)));
    // Asking for a pull also moves the held ball, so letGo shifts it to the earlier place as well.
    ballDragController->updateGrabBallPosition(*canvas, onCanvas, surface);
    return Pull{powerOf(way.strength),
                ballDragController->getRealBallPosition() - ballDragController->getGrabBallPosition()};
}

void SlingshotUI::pull(const Vec2& start, const Vec2& now) {
    const Way way = wayOf(start, now);
    const std::optional<Pull> pulledNow = pullOf(way);
    if (!pulledNow) return;
    const Pull& next = *pulledNow;
    ball->element().setAnchoredPosition(way.place);
    if (pullBackLine)
        pullBackLine->setPositions(ballDragController->getRealBallPosition(),
                                   ballDragController->getGrabBallPosition());
    if (aimingArrow)
        aimingArrow->setDirection(next.direction, std::min(std::abs(way.angle) / PULLBACK_ANGLE_LIMIT, 1.0f));
    // Judges an earlier place of the finger by the same rule as the present one, so the needle can
    // be given the time since the pull had enough power. Once the meter is showing, 0 is passed
    // instead.
    const auto isFarEnough = [&](const Vec2& place) { return powerOf(wayOf(start, place).strength) >= leastPower; };
    const bool isAimed = aimingArrow && aimingArrow->accuracyMeterShowing();
    showAim(next.power >= leastPower, isAimed ? 0 : secondsSince(isFarEnough));

    constexpr float samePower = 1e-6f, sameDirection = 1e-5f;
    // follow hears only of real changes, whereas pulled below is called each time.
    if (std::abs(next.power - currentPull.power) >= samePower ||
        glm::distance(next.direction, currentPull.direction) >= sameDirection) {
        currentPull = next;
        follow(next);
    }
    pulled(way.strength, way.angle);
}

void SlingshotUI::showAim(bool isShown, double secondsAgo) {
    if (aimingArrow) aimingArrow->displayAccuracyMeter(isShown, secondsAgo);
    if (pullBackLine) pullBackLine->displayPullBackLine(isShown);
}

void SlingshotUI::pullEnded() {
    showAim(false);
    ballDragController.reset();
}

void SlingshotUI::letGo() {
    const auto place = heldBefore(puttHeldBefore), start = pullStart();
    const std::optional<Pull> last = place && start ? pullOf(wayOf(*start, *place)) : std::nullopt;
    // Both the earlier pull and the latest one must have power, so a finger that returned to the
    // ball just before letting go cancels the shot. A missing place or start cancels it too.
    if (last && last->power > leastPower && currentPull.power > leastPower)
        launchBall(*last);
    else
        cancelPull();
}

void SlingshotUI::launchBall(const Pull& last) {
    if (!inReplayMode && aimingArrow) aimingArrow->stopNeedle(secondsSinceSeen());
    endPull();
    close();
    // The launched pull is the earlier one and may differ from currentPull, so followers get it
    // before the launch.
    follow(last);
    launch(last);  // last: the mode may leave the state at once
}

void SlingshotUI::cancelPull() {
    endPull();
    stopTimers();
    // The next pull is compared with an empty one, not with the cancelled one, and so reaches
    // follow even if it repeats that.
    currentPull = {};
    launcher->handlePowerChange(noPower);
    bringBallBack(Meanwhile::TakeAgain);
    waitForFinger();
}

bool SlingshotUI::isNeedleActive() const { return aimingArrow && aimingArrow->isNeedleActive(); }
void SlingshotUI::updateNeedleAttributes(const NeedleAttributesUpdateEvent& event) {
    if (aimingArrow) aimingArrow->updateNeedleAttributes(event);
}
void SlingshotUI::updateNeedlePosition(const NeedlePositionUpdateEvent& event) {
    if (aimingArrow) aimingArrow->updateNeedlePosition(event);
}

}
