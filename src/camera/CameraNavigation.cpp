/*
 * Moves a camera over the course in answer to the player's gestures: panning, turning, zooming and
 * tilting. Apart from rotateAroundPoint, the moves go through stand(), which first holds the eye
 * inside the camera boundary and then lifts it off the terrain. Turning and zooming work around
 * the point where the view meets the ground, and do nothing when there is none. As stand() may put
 * the eye elsewhere than asked, rotateDelta sets its rotation afterwards.
 */
#include "camera/CameraGround.h"
#include "camera/GolfCameraSequence.h"
#include "engine/math/Functions.h"

namespace Game {

namespace {

// Feet along the view.
constexpr float nearestGround = 25, farthestGround = 900;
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

// Stops a camera that leaves the boundary where its way crosses it. One that is outside already moves along the
// boundary.
Vec3 GolfCameraSequence::clampInsideCameraBoundary(const Vec3& newPosition, const Vec3& previousPosition) const {
    // Without a boundary manager there is no limit.
    if (!boundaryManager || !boundaryManager->isOutOfCameraBound(newPosition)) return newPosition;
    const Boundary& border = *boundaryManager->cameraBoundary;
    const auto place = boundaryManager->isOutOfCameraBound(previousPosition)
                           ? std::optional(border.GetNearestBoundaryPoint(flat(newPosition)))
                           : border.findCrossing(flat(newPosition), flat(previousPosition));
    // With no crossing to stop at, the camera stays where it was.
    if (!place) return previousPosition;
    // The boundary is flat: the second coordinate of its points is the z of the world.
    return {place->x, newPosition.y, place->y};
}

void GolfCameraSequence::stand(const Vec3& newPosition) {
    // The boundary comes first because it can change x and z, and the height has to fit the ground
    // at the final place. Where no ground is found, the height stays as it is.
    const Vec3 inside = clampInsideCameraBoundary(newPosition, node().position());
    node().setPosition(moveAboveTerrain(inside, inside));
}

void GolfCameraSequence::CheckCameraOOB() {
    const Vec3 eye = node().position();
    if (!boundaryManager || !boundaryManager->OuterBoundary || !boundaryManager->IsOutOfBound(eye)) return;
    // Brings the eye back on the straight line towards the ball, at its own height, to where that
    // line crosses the outer boundary.
    if (const auto place = boundaryManager->OuterBoundary->findCrossing(flat(eye), flat(ball->position())))
        stand({place->x, eye.y, place->y});
}

void GolfCameraSequence::pan(const Vec3& panPosition) {
    if (!boundaryManager) return;
    // A pan that would end too far out is dropped as a whole, not shortened.
    if (glm::distance(flat(panPosition), boundaryManager->GetOuterBoundaryCenter()) >= farthestFromHole) return;
    stand(panPosition);
}

void GolfCameraSequence::rotateDelta(float rotationDelta) {
    const auto ground = CameraGround::ahead(node().position(), node().forward());
    if (!ground) return;
    // Swings the eye around the ground point about the vertical, which keeps its distance and
    // height until stand() corrects them.
    stand(*ground + rotation(rotationDelta, up) * (node().position() - *ground));
    node().setRotation(lookRotation(*ground - node().position()));
}

void GolfCameraSequence::rotateAroundPoint(float rotationDelta, const Vec3& rotateAroundPoint,
                                           const Vec3& lookAtPoint) {
    Vec3 eye = rotateAroundPoint + rotation(rotationDelta, up) * (node().position() - rotateAroundPoint);
    // The height is fixed relative to the pivot, so neither terrain nor boundary is asked here.
    eye.y = rotateAroundPoint.y + miniGolfEye;
    node().setPosition(eye);
    node().setRotation(lookRotation(lookAtPoint - eye));
}

// A camera that is beyond these limits already may stay there; otherwise it would jump.
static float nearer(float distance, float feet) {
    // From 100 feet, going 90 nearer stops at 25. From 20 feet the lower limit is 20 itself: the
    // camera can't come nearer, but going back 10 gives 30.
    return glm::clamp(distance - feet, std::min(distance, nearestGround), std::max(distance, farthestGround));
}

void GolfCameraSequence::zoom(float zoomDelta) {
    const Vec3 eye = node().position(), ahead = node().forward();
    if (const auto ground = CameraGround::ahead(eye, ahead))
        stand(*ground - ahead * nearer(glm::distance(eye, *ground), zoomDelta));
}

void GolfCameraSequence::twoFingerZoom(float zoomDelta) {
    const Vec3 eye = node().position(), ahead = node().forward();
    const auto ground = CameraGround::ahead(eye, ahead);
    if (!ground) return;
    const Vec3 level = projectOnPlane(ahead, up);
    // Zooming in flattens the view: from 45 degrees a delta of 5 leads to 40 degrees, and 50 feet
    // nearer.
    const float tilt = glm::clamp(angleBetween(level, ahead) - zoomDelta, flattest, steepest);
    // The cross product is the axis that turns the level direction towards the present view, so a
    // positive tilt keeps the side on which the view already lies.
    const Vec3 look = normalized(rotation(tilt, glm::cross(level, ahead)) * level);
    stand(*ground - look * nearer(glm::distance(eye, *ground), feetPerDegree * zoomDelta));
    node().setRotation(lookRotation(look));
}

void GolfCameraSequence::combinedPinchZoom(float pinchDelta) {
    const float height = node().position().y + node().forward().y * pinchDelta;
    // The factor grows with the height that the plain pinch would lead to: 0.3 just above 25, 2.65
    // halfway at 462.5 and 5 at 900. At 25 and below the pinch stays unscaled.
    if (height > nearestGround)
        pinchDelta *= lerp(slowPinch, fastPinch, (height - nearestGround) / (farthestGround - nearestGround));
    zoom(pinchDelta);
    // Looks for its ground point anew, from where zoom() has left the eye.
    twoFingerZoom(pinchDelta);
}

}
