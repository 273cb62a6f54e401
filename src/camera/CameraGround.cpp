/*
 * Answers questions about the terrain by casting rays against its layer, and uses the answers to
 * keep a camera out of the ground. The queries share firstHit, which gives no value when the ray
 * meets no terrain, so callers have to choose what to do then.
 */
#include "camera/CameraGround.h"

#include "engine/physics/PhysicsScene.h"
#include "engine/world/World.h"
#include "physics/ground/GolfGameLayers.h"

namespace Game {

static std::optional<Vec3> firstHit(const Vec3& from, const Vec3& direction) {
    constexpr float farthest = 1e5f;
    auto& scene = World::current().part<PhysicsScene>();
    ColliderHit hit;
    if (!scene.rayCast(from, direction, farthest, GolfGameLayers::terrain(), hit)) return {};
    return hit.point;
}

// The ray starts above the place, so it also finds ground that the place has sunk under: at a
// height of 10 with ground at 14, heightAbove gives -4.
std::optional<Vec3> CameraGround::below(const Vec3& place, float from) { return firstHit(place + up * from, -up); }
std::optional<Vec3> CameraGround::ahead(const Vec3& eye, const Vec3& direction) {
    return firstHit(eye, normalized(direction));
}
bool CameraGround::hides(const Vec3& eye, const Vec3& ball) {
    constexpr float room = 0.3f;  // feet: the ball touches the ground that it lies on
    const auto ground = ahead(eye, ball + up * 0.1f - eye);
    // With the ball 100 feet away, a hit at 99.8 feet counts as the ground it lies on, and one at
    // 99.6 hides it.
    return ground && glm::distance(*ground, eye) < glm::distance(ball, eye) - room;
}
std::optional<float> CameraGround::heightAbove(const Vec3& place) {
    const auto ground = below(place);
    return ground ? std::optional(place.y - ground->y) : std::nullopt;
}

void CameraGround::keepAbove(CameraPose& pose, float aspect, float feet) {
    const auto ground = below(pose.position);
    if (!ground || pose.position.y >= ground->y + feet) return;
    // Has to be measured before the lift: the rotation is then solved so that the aim returns to
    // this spot.
    const auto place = pose.aim ? placeInPicture(pose, *pose.aim, aspect) : std::nullopt;
    pose.position.y = ground->y + feet;
    if (!place) return;
    if (auto look = lookWithPlace(*pose.aim - pose.position, *place, pose.field, aspect)) pose.rotation = *look;
}

Vec3 raised(const Vec3& direction, float angle) { return rotation(angle, glm::cross(direction, up)) * direction; }

}
