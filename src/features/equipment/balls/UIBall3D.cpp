#include "features/equipment/balls/UIBall3D.h"

#include "engine/interface/Canvas.h"
#include "engine/math/Functions.h"
#include "engine/picture/Renderer.h"
#include "engine/tween/MotionSetting.h"
#include "engine/world/World.h"
#include "physics/ball/BallParts.h"
#include "play/ui/ScreenPlaces.h"

namespace Game {

static const ComponentClass<UIBall3D> uiBall3DClass("UIBall3D");

namespace {

constexpr Vec3 outOfSight(0, -3000, 0), towardsEye(0, 0, -1);
constexpr float eyeDistance = 8;  // radii
constexpr float margin = 1.04f;   // of the picture around the ball, for its soft edge
constexpr float friction = 1.6f;  // share of a flick's speed that goes in a second
constexpr float slowest = 4;      // degrees a second
constexpr float speedShare = 20;  // of the finger's speed taken over a second: a finger that rests stops the ball

}

void UIBall3D::describe(Fields<UIBall3D>& f) {
    f.inherit<Picture>();
    f.optional("autoRotate", &UIBall3D::autoRotate);
    f.optional("allowManualRotation", &UIBall3D::allowManualRotation);
    f.optional("applyTorque", &UIBall3D::applyTorque);
    f.optional("spinIndicator", &UIBall3D::spinIndicator);
}

void UIBall3D::setBall(const std::string& ballId) {
    if (ballId == shownId && model) return;
    shownId = ballId;
    if (!model) {
        model = Node::create("UIBall3D");
        model->setPosition(outOfSight);
        model->setLocalScale(Vec3(2));
        model->add<MeshRenderer>();
        model->setActive(false);
    }
    auto& renderer = *model->get<MeshRenderer>();
    auto& designs = world().part<BallModels>().api;
    renderer.setMeshName({"shapes/large-ball"});
    if (MeshRenderer* design = designs ? designs->getMeshRenderer(ballId) : nullptr) {
        renderer.setMaterial(design->sharedMaterial());
        if (design->meshName() != MeshName{"shapes/ball"}) renderer.setMeshName(design->meshName());  // its own shape
    } else {
        renderer.setMaterialName({"ball/plain"});
    }
    isOld = true;
}

void UIBall3D::destroyed() {
    if (model) model->destroy();
}

// The further out it is struck, the more it tilts: at the rim, by a quarter turn.
void UIBall3D::spin(float forwardSpin, float sideSpin) {
    const Vec2 spins(sideSpin, forwardSpin);
    const float most = std::max(std::abs(sideSpin), std::abs(forwardSpin));
    struckAt = normalized(spins) * std::min(most, 1.0f);
    if (spinIndicator) spinIndicator->setAnchoredPosition(struckAt * element().extent() * 0.5f / margin);
    const float depth = std::sqrt(std::max(1 - glm::dot(struckAt, struckAt), 0.0f));
    turned = rotationBetween(towardsEye, Vec3(struckAt, -depth));
    isOld = true;
}

void UIBall3D::turn(float angle, const Vec3& axis) {
    if (angle == 0) return;
    turned = rotation(angle, axis) * turned;
    isOld = true;
}

void UIBall3D::update() {
    const float delta = world().time.delta, realDelta = world().time.realDelta;
    if (isDragged || turnedByFinger != Vec3(0)) {  // also in the frame in which the finger lets go
        if (realDelta > 0)
            torque +=
                (std::exchange(turnedByFinger, Vec3(0)) / realDelta - torque) * std::min(1.0f, realDelta * speedShare);
    } else if (autoRotate) {
        if (!world().part<MotionSetting>().isReduced()) turn(autoRotateSpeed * delta, up);
    } else if (const float speed = glm::length(torque); applyTorque && speed > slowest) {
        turn(speed * delta, torque / speed);
        torque *= std::max(1 - friction * delta, 0.0f);
    }
    if (isOld && element().canvas() && element().width() > 0) draw();
}

void UIBall3D::draw() {
    isOld = false;
    if (!model || !world().part<Graphics>().hasDevice()) return;
    // The ball is seen from where the sun of the course comes over the left shoulder.
    constexpr float aside = 35, below = 20;  // degrees
    const Vec3 sun = world().part<Scenery>().atmosphere.sun;
    const Quat looking = lookRotation(-Vec3(sun.x, 0, sun.z)) * eulerRotation({-below, aside, 0});
    model->setRotation(looking * turned);
    View view = View::perspective(outOfSight + looking * towardsEye * eyeDistance, looking,
                                  2 * arcSine(margin / eyeDistance) * toDegrees, 1, 1, 1);
    view.root = model.get();
    model->setActive(true);
    drawAlone(*this, element().width(), view);
    model->setActive(false);
}

// The point on the ball's front, in radii from the middle. A point beyond the rim is moved to the rim.
Vec3 UIBall3D::placeOnBall(const PointerEvent& event) const {
    const Vec2 at = Vec2(node().toLocal(Vec3(event.point, 0))) / (element().width() * 0.5f);
    const float far = glm::length(at);
    return far >= 1 ? Vec3(at / far, 0) : Vec3(at, -std::sqrt(1 - far * far));
}

void UIBall3D::pointerDown(PointerEvent&) {
    if (!allowManualRotation) return;
    autoRotate = false;
    torque = Vec3(0);
}
void UIBall3D::pointerUp(PointerEvent&) {}
void UIBall3D::dragBegan(PointerEvent&) { isDragged = allowManualRotation; }

void UIBall3D::dragged(PointerEvent& event) {
    if (!allowManualRotation) return;
    if (spinIndicator) return moveStrike(event.move);
    PointerEvent before = event;
    before.point -= event.move;
    const Vec3 from = placeOnBall(before), to = placeOnBall(event);
    const float angle = angleBetween(from, to);
    const Vec3 axis = normalized(glm::cross(from, to));
    turn(angle, axis);
    turnedByFinger += angle * axis;
}

// The larger of the two spins says how far out the ball is struck.
void UIBall3D::moveStrike(Vec2 move) {
    Vec2 at = struckAt + move / (element().width() * 0.5f);
    const float far = glm::length(at);
    if (far > 1) at /= far;
    const float share = std::min(far, 1.0f) / std::max({std::abs(at.x), std::abs(at.y), 1e-4f});
    spinDragged(at.y * share, at.x * share);
}

void UIBall3D::dragEnded(PointerEvent&) { isDragged = false; }

}
