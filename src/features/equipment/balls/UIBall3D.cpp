#include "features/equipment/balls/UIBall3D.h"

#include "engine/interface/Canvas.h"
#include "engine/math/Functions.h"
#include "engine/picture/Renderer.h"
#include "engine/tween/MotionSetting.h"
#include "engine/world/World.h"
#include "physics/ball/BallParts.h"

namespace Game {

static const ComponentClass<UIBall3D> uiBall3DClass("UIBall3D");

namespace {

constexpr Vec3 outOfSight(0, -3000, 0), towardsEye(0, 0, -1);
constexpr float eyeDistance = 8;  // radii
constexpr float margin = 1.04f;   // of the picture around the ball, for its soft edge
constexpr float friction = 1.6f;  // share of a flick's speed that goes in a second
constexpr float slowest = 4;      // degrees a second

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
    const float delta = world().time.delta;
    if (autoRotate) {
        if (!world().part<MotionSetting>().isReduced()) turn(autoRotateSpeed * delta, up);
    } else if (torqueSpeed > slowest) {
        turn(torqueSpeed * delta, torqueAxis);
        torqueSpeed *= std::max(1 - friction * delta, 0.0f);
    }
    if (isOld && element().canvas() && element().width() > 0) draw();
}

void UIBall3D::draw() {
    isOld = false;
    auto& graphics = world().part<Graphics>();
    if (!graphics.hasDevice() || !model) return;
    GraphicsDevice& device = graphics.device();
    const int pixels = std::max(8, int(element().width() * element().canvas()->pixelsPerUnit() + 0.5f));
    const auto target = device.smoothTarget(pixels, pixels);
    // The ball is seen from where the sun of the course comes over the left shoulder.
    constexpr float aside = 35, below = 20;  // degrees
    const Vec3 sun = world().part<Scenery>().atmosphere.sun;
    const Quat looking = lookRotation(-Vec3(sun.x, 0, sun.z)) * eulerRotation({-below, aside, 0});
    model->setRotation(looking * turned);
    View view = View::perspective(outOfSight + looking * towardsEye * eyeDistance, looking,
                                  2 * arcSine(margin / eyeDistance) * toDegrees, pixels, pixels, 1);
    view.root = model.get();
    model->setActive(true);
    RenderTarget* before = device.target();
    world().part<Scenery>().draw(view, target.get(), Scenery::Background::Color, Color{0, 0, 0, 0});
    device.drawTo(before);
    model->setActive(false);
    setSprite(world().part<Pictures>().fromTexture(target->color(), true));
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
    torqueSpeed = 0;
}
void UIBall3D::pointerUp(PointerEvent&) {}
void UIBall3D::dragBegan(PointerEvent&) { torqueSpeed = 0; }

void UIBall3D::dragged(PointerEvent& event) {
    if (!allowManualRotation) return;
    if (spinIndicator) return moveStrike(event.move);
    PointerEvent before = event;
    before.point -= event.move;
    const Vec3 from = placeOnBall(before), to = placeOnBall(event);
    const float angle = angleBetween(from, to), delta = world().time.realDelta;
    torqueAxis = normalized(glm::cross(from, to));
    turn(angle, torqueAxis);
    torqueSpeed = 0;
    if (applyTorque && delta > 0) flick = angle / delta;
}

// The larger of the two spins says how far out the ball is struck.
void UIBall3D::moveStrike(Vec2 move) {
    Vec2 at = struckAt + move / (element().width() * 0.5f);
    const float far = glm::length(at);
    if (far > 1) at /= far;
    const float share = std::min(far, 1.0f) / std::max({std::abs(at.x), std::abs(at.y), 1e-4f});
    spinDragged(at.y * share, at.x * share);
}

void UIBall3D::dragEnded(PointerEvent&) { torqueSpeed = std::exchange(flick, 0.0f); }

}
