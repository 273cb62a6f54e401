#include "camera/CameraGround.h"
#include "camera/GolfCameraSequence.h"
#include "engine/math/Functions.h"

namespace Game {

namespace {

constexpr float lowestEye = 3;                    // feet above the ground
constexpr float farthestFromHole = 1100;          // feet from the middle of its outer boundary
constexpr float flattest = 8, steepest = 85;      // degrees between the view and the level
constexpr float feetPerDegree = 10;               // a tilt also comes nearer
constexpr float slowPinch = 0.3f, fastPinch = 5;  // low and high above the course
constexpr float miniGolfEye = 1.5f;               // feet above the ball

Vec2 flat(const Vec3& place) { return {place.x, place.z}; }

}

Vec3 GolfCameraSequence::moveAboveTerrain(const Vec3& position, const Vec3& positionToUseWhenTerrainIsNotFound) {
    const auto ground = CameraGround::below(position);
    if (!ground) return positionToUseWhenTerrainIsNotFound;
    return {position.x, std::max(position.y, ground->y + lowestEye), position.z};
}

// Where the way crosses the boundary; outside already, along it.
Vec3 GolfCameraSequence::clampInsideCameraBoundary(const Vec3& newPosition, const Vec3& previousPosition) const {
    if (!boundaryManager || !boundaryManager->isOutOfCameraBound(newPosition)) return newPosition;
    const Boundary& border = *boundaryManager->cameraBoundary;
    const auto place = boundaryManager->isOutOfCameraBound(previousPosition)
                           ? std::optional(border.GetNearestBoundaryPoint(flat(newPosition)))
                           : border.findCrossing(flat(newPosition), flat(previousPosition));
    if (!place) return previousPosition;
    return {place->x, newPosition.y, place->y};
}

void GolfCameraSequence::stand(const Vec3& newPosition) {
    const Vec3 inside = clampInsideCameraBoundary(newPosition, node().position());
    node().setPosition(moveAboveTerrain(inside, inside));
}

void GolfCameraSequence::pan(const Vec3& panPosition) {
    if (!boundaryManager) return;
    if (glm::distance(flat(panPosition), boundaryManager->GetOuterBoundaryCenter()) >= farthestFromHole) return;
    stand(panPosition);
}

void GolfCameraSequence::rotateDelta(float rotationDelta) {
    const auto ground = CameraGround::ahead(node().position(), node().forward());
    if (!ground) return;
    stand(*ground + rotation(rotationDelta, up) * (node().position() - *ground));
    node().setRotation(lookRotation(*ground - node().position()));
}

void GolfCameraSequence::rotateAroundPoint(float rotationDelta, const Vec3& rotateAroundPoint,
                                           const Vec3& lookAtPoint) {
    Vec3 eye = rotateAroundPoint + rotation(rotationDelta, up) * (node().position() - rotateAroundPoint);
    eye.y = rotateAroundPoint.y + miniGolfEye;
    node().setPosition(eye);
    node().setRotation(lookRotation(lookAtPoint - eye));
}

void GolfCameraSequence::zoom(float zoomDelta) {
    const Vec3 ahead = node().forward(), wanted = node().position() + ahead * zoomDelta;
    const auto ground = CameraGround::ahead(wanted, ahead);
    if (!ground) return;
    const float distance = glm::distance(wanted, *ground);
    stand(*ground - ahead * glm::clamp(distance, nearestGround, farthestGround));
}

void GolfCameraSequence::twoFingerZoom(float zoomDelta) {
    const Vec3 eye = node().position(), ahead = node().forward();
    const auto ground = CameraGround::ahead(eye, ahead);
    if (!ground) return;
    const Vec3 level = projectOnPlane(ahead, up);
    const float tilt = glm::clamp(angleBetween(level, ahead) - zoomDelta, flattest, steepest);
    const Vec3 look = normalized(rotation(tilt, glm::cross(level, ahead)) * level);
    const float distance = glm::distance(eye, *ground);
    const float nearer = glm::clamp(distance - feetPerDegree * zoomDelta, std::min(distance, nearestGround),
                                    std::max(distance, farthestGround));
    stand(*ground - look * nearer);
    node().setRotation(lookRotation(look));
}

void GolfCameraSequence::combinedPinchZoom(float pinchDelta) {
    const float height = node().position().y + node().forward().y * pinchDelta;
    if (height > nearestGround)
        pinchDelta *= lerp(slowPinch, fastPinch, (height - nearestGround) / (farthestGround - nearestGround));
    zoom(pinchDelta);
    twoFingerZoom(pinchDelta);
}

}
