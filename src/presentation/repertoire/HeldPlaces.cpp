/*
 * Small components that overwrite the position or rotation of their node in each frame, so
 * whatever else sets those values is replaced. Some take their place from a camera, a parent or a
 * target and leave the node alone without one. The two that circle, RotateAndLook and
 * BirdAnimation, turn the node's present position around a centre, so its distance from there is
 * kept from frame to frame.
 */
#include "presentation/repertoire/HeldPlaces.h"

#include "engine/math/Functions.h"
#include "engine/random/Random.h"
#include "engine/world/World.h"

namespace Game {

static const ComponentClass<WaterLight> waterLight("WaterLight");
static const ComponentClass<BallShadowForce> ballShadowForce("BallShadowForce");
static const ComponentClass<TargetShadowForce> targetShadowForce("TargetShadowForce");
static const ComponentClass<ForceDown> forceDown("ForceDown");
static const ComponentClass<RotateAndLook> rotateAndLook("RotateAndLook");
static const ComponentClass<BirdAnimation> birdAnimationClass("BirdAnimation");

void WaterLight::lateUpdate() {
    if (!currentCam) return;
    const Vec3 in = currentCam->forward();
    // Turns back the level part of the view and keeps its slope: a camera looking along (0, -0.6,
    // 0.8) gives (0, -0.6, -0.8).
    const Quat towardsEye = lookRotation(Vec3(-in.x, in.y, -in.z));
    // An offset of zero has no direction to look along, so it must not reach lookRotation.
    const bool isTurned = glm::dot(LightOffset, LightOffset) > 0;
    node().setRotation(isTurned ? towardsEye * lookRotation(LightOffset) : towardsEye);
}

static void pinBelowParent(Node& node) {
    constexpr float height = -0.01f;
    // World coordinates: a parent at (3, 2, 5) puts the node at (3, -0.01, 5), however high the
    // parent is.
    if (const Node* parent = node.parent()) node.setPosition({parent->position().x, height, parent->position().z});
}

void BallShadowForce::update() {
    pinBelowParent(node());
    node().setRotation(lookRotation(Vec3(-1, 0, 0)));
}

void TargetShadowForce::update() { pinBelowParent(node()); }

// Looking straight down is parallel to the usual up, which would leave the turn about that axis
// open, so forward serves as up here.
void ForceDown::update() { node().setRotation(lookRotation(-engine::up, engine::forward)); }

void RotateAndLook::update() {
    if (!target) return;
    const float delta = world().time.delta;
    // Gains one degree a second in each second, so 10 is reached after about ten seconds. The test
    // comes before the addition, so the last step may pass maxSpeed by less than one frame's
    // delta.
    if (speed < maxSpeed) speed += delta;
    const Vec3 middle = target->position();
    node().setPosition(middle + rotation(speed * delta, engine::up) * (node().position() - middle));
    node().setRotation(lookRotation(middle - node().position()));
}

void BirdAnimation::started() {
    auto& random = world().part<Random>();
    speed = random.between(speedMin, speedMax);
    isClockwise = random.between(0, 100) <= 49;
}

Vec3 BirdAnimation::RotatePointAroundPivot(const Vec3& point, const Vec3& pivot, const Vec3& angles) {
    return eulerRotation(angles) * (point - pivot) + pivot;
}

// By frames, as it was drawn.
void BirdAnimation::update() {
    constexpr float stepOfAll = 23.561945f, ahead = 45, tangentLength = 1.4142135f;
    const float side = isClockwise ? 1 : -1;
    const Vec3 place =
        RotatePointAroundPivot(node().position(), CenterOfPath, {0, side * stepOfAll / std::max(speed, 0.01f), 0});
    node().setPosition(place);
    const Vec3 next = RotatePointAroundPivot(place, CenterOfPath, {0, side * ahead, 0}) - CenterOfPath;
    // A tangent as long as the radius ends sqrt(2) radii from the centre, 45 degrees ahead. That
    // holds exactly while the bird is level with CenterOfPath.
    const Vec3 look = CenterOfPath + normalized(next) * (glm::distance(place, CenterOfPath) * tangentLength);
    node().setRotation(lookRotation(look - place));
}

}
