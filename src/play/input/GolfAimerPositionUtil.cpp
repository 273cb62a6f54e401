#include "play/input/GolfAimerPositionUtil.h"

#include "physics/finders/ShotFinder.h"
#include "physics/ground/CurrentHole.h"
#include "physics/ground/GolfGameLayers.h"
#include "play/input/FDCAimer.h"

namespace Game {

static constexpr float furthestHit = 5000;  // feet

LayerMask GolfAimerPositionUtil::getLayerMask() { return GolfGameLayers::aimable(); }
Vec3 GolfAimerPositionUtil::computePositionOnGround(const Vec3& targetPosition) {
    return Game::computePositionOnGround(targetPosition);
}

static Vec3 cursorPosition() {
    const auto* cursor = FDCAimer::current();
    return cursor ? cursor->Position() : Vec3(0);
}

static Vec3 withinDistances(const Vec3& place, const Vec3& ball, float least, float most) {
    const float distance = glm::distance(place, ball);
    if (distance > least && distance < most) return place;
    return ball + normalized(place - ball) * (distance <= least ? least : most);
}

// Beyond the border the aim stands just inside it, on the line from the ball.
static Vec3 onPlayableGround(Vec3 place, const Vec3& ball) {
    constexpr float insideBorder = 1;
    const auto& borders = World::current().part<CurrentHole>().boundaryManager;
    if (borders && borders->IsOutOfBound(place)) {
        const Vec2 inside = borders->GetOuterBoundaryRelocatePoint(place, ball, insideBorder);
        place = {inside.x, place.y, inside.y};
    }
    return computePositionOnGround(place);
}

std::optional<Vec3> GolfAimerPositionUtil::getMouseHitPoint(const Vec2& mousePosition,
                                                            const engine::Camera* currentCamera) {
    if (!currentCamera) return {};
    const Ray ray = currentCamera->ray(mousePosition);
    ColliderHit hit;
    const auto& scene = World::current().part<PhysicsScene>();
    if (!scene.rayCast(ray.origin, ray.direction, furthestHit, getLayerMask(), hit)) return {};
    return hit.point;
}

bool GolfAimerPositionUtil::isMouseInsideCursor(const Vec2& mousePosition, const engine::Camera* currentCamera,
                                                Vec3& mouse2Aimer) {
    mouse2Aimer = Vec3(0);
    const auto* cursor = FDCAimer::current();
    const auto hit = getMouseHitPoint(mousePosition, currentCamera);
    if (!cursor || !hit) return false;
    mouse2Aimer = *hit - cursor->Position();
    return glm::length(mouse2Aimer) < cursor->CursorRadius();
}

Vec3 GolfAimerPositionUtil::getNewPositionForCursor(const std::optional<Vec2>& mousePosition,
                                                    const Vec3& startMouse2Aimer, const engine::Camera* currentCamera,
                                                    const Vec3& ballPosition, float minDistInFeet,
                                                    float maxDistInFeet) {
    Vec3 place = cursorPosition();
    if (mousePosition)
        if (auto hit = getMouseHitPoint(*mousePosition, currentCamera)) place = *hit - startMouse2Aimer;
    return onPlayableGround(withinDistances(place, ballPosition, minDistInFeet, maxDistInFeet), ballPosition);
}

Vec3 GolfAimerPositionUtil::getNewPositionForCursor(const Vec2& mousePosition, const engine::Camera* currentCamera,
                                                    const Vec3& currentPos) {
    if (!currentCamera) return Vec3(0);
    return computePositionOnGround(getMouseHitPoint(mousePosition, currentCamera).value_or(currentPos));
}

Vec3 GolfAimerPositionUtil::getFarthestPositionForCursor(const Vec3& ballPosition, float maxDistInFeet) {
    return onPlayableGround(ballPosition + maxDistInFeet * normalized(cursorPosition() - ballPosition), ballPosition);
}

Vec3 GolfAimerPositionUtil::getNewPositionForCursorNormalized(const Vec3& ballPosition, float normalizedPower,
                                                              const Vec3& puttingDirection, float minDistInFeet,
                                                              float maxDistInFeet) {
    const Vec3 place = ballPosition + (normalizedPower + 1) * maxDistInFeet * normalized(puttingDirection);
    return onPlayableGround(withinDistances(place, ballPosition, minDistInFeet, maxDistInFeet), ballPosition);
}

}
