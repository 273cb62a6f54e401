/*
 * Static helpers that turn a finger or a direction into a place for the aim. A ray gives the point
 * under the finger, the grip's offset is taken off, the distance from the ball is limited, and the
 * border and the ground come last. The one thing they share is the current cursor, which they read
 * and never move, so the caller must set the new place itself.
 */
#include "play/input/GolfAimerPositionUtil.h"

#include "physics/finders/ShotFinder.h"
#include "physics/ground/CurrentHole.h"
#include "physics/ground/GolfGameLayers.h"
#include "play/input/AimMarks.h"

namespace Game {

namespace {

Vec3 cursorPosition() {
    const auto* cursor = FDCAimer::current();
    return cursor ? cursor->Position() : Vec3(0);
}

// A place exactly on a limit is computed anew and lands on that limit. With limits of 5 and 40
// feet, one at 2 feet moves out to 5.
Vec3 withinDistances(const Vec3& place, const Vec3& ball, float least, float most) {
    const float distance = glm::distance(place, ball);
    if (distance > least && distance < most) return place;
    return ball + normalized(place - ball) * (distance <= least ? least : most);
}

// Beyond the border the aim stands just inside it, on the line from the ball.
Vec3 onPlayableGround(Vec3 place, const Vec3& ball) {
    constexpr float insideBorder = 1;  // feet
    const auto& borders = World::current().part<CurrentHole>().boundaryManager;
    if (borders && borders->IsOutOfBound(place)) {
        const Vec2 inside = borders->GetOuterBoundaryRelocatePoint(place, ball, insideBorder);
        place = {inside.x, place.y, inside.y};
    }
    // Comes last because moving along the line to the ball changes the height as well.
    return computePositionOnGround(place);
}

}

std::optional<Vec3> GolfAimerPositionUtil::getMouseHitPoint(const Vec2& finger, const engine::Camera* camera) {
    constexpr float furthest = 5000;  // feet
    if (!camera) return {};
    const Ray ray = camera->ray(finger);
    ColliderHit hit;
    const auto& scene = World::current().part<PhysicsScene>();
    if (!scene.rayCast(ray.origin, ray.direction, furthest, GolfGameLayers::aimable(), hit)) return {};
    return hit.point;
}

bool GolfAimerPositionUtil::isMouseInsideCursor(const Vec2& finger, const engine::Camera* camera, Vec3& mouse2Aimer) {
    // Callers may use the offset even after a false result, so it has a value on every path.
    mouse2Aimer = Vec3(0);
    const auto* cursor = FDCAimer::current();
    const auto hit = getMouseHitPoint(finger, camera);
    if (!cursor || !hit) return false;
    mouse2Aimer = *hit - cursor->Position();
    return glm::length(mouse2Aimer) < cursor->CursorRadius();
}

Vec3 GolfAimerPositionUtil::getNewPositionForCursor(const std::optional<Vec2>& finger, const Vec3& mouse2Aimer,
                                                    const engine::Camera* camera, const Vec3& ball, float reach) {
    Vec3 place = cursorPosition();
    // A ray that hits nothing leaves the cursor's present place as the start, and the limits below
    // still apply to it.
    if (finger)
        if (const auto hit = getMouseHitPoint(*finger, camera)) place = *hit - mouse2Aimer;
    return onPlayableGround(withinDistances(place, ball, 0, reach), ball);
}

Vec3 GolfAimerPositionUtil::getFarthestPositionForCursor(const Vec3& ball, float reach) {
    // Just the cursor's direction counts, not its distance: one at 100 feet with a reach of 300
    // gives a place at 300.
    return onPlayableGround(ball + reach * normalized(cursorPosition() - ball), ball);
}

Vec3 GolfAimerPositionUtil::getNewPositionForCursorNormalized(const Vec3& ball, float power, const Vec3& direction,
                                                              float least, float reach) {
    const Vec3 place = ball + (power + 1) * reach * normalized(direction);
    return onPlayableGround(withinDistances(place, ball, least, reach), ball);
}

}
