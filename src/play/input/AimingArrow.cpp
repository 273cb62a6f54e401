#include "play/input/AimingArrow.h"

#include "camera/GolfCameraManager.h"
#include "engine/math/Functions.h"
#include "play/input/Golfer.h"
#include "ui/theme/UISounds.h"

namespace Game {

static const ComponentClass<AimingArrow> aimingArrowClass("AimingArrow");

namespace {

constexpr float arcRange = 40;  // degrees to each side
constexpr float tilt = 40;      // degrees that it leans up from the green, towards the eye
constexpr float paleAtMost = 0.65f;

std::vector<Vec3> arcPoints(float radius, float angle) {
    constexpr int steps = 24;
    std::vector<Vec3> points;
    for (int i = 0; i <= steps; ++i) {
        const float turn = angle * (2.0f * float(i) / steps - 1) * degrees;
        points.emplace_back(radius * sine(turn), 0, radius * cosine(turn));
    }
    return points;
}

}

void AimingArrow::describe(Fields<AimingArrow>& f) {
    f.optional("idealFrustumHeight", &AimingArrow::idealFrustumHeight);
    f.optional("offset", &AimingArrow::offset);
    f.optional("radius", &AimingArrow::radius);
    f("band", &AimingArrow::band);
    f("middle", &AimingArrow::middle);
    f("hand", &AimingArrow::hand);
    f("head", &AimingArrow::head);
}

void AimingArrow::created() {
    for (auto& line : {band, middle, hand, head}) {
        line->isPlaced = true;
        line->facing = LineRenderer::Facing::node;
        line->ownMaterial().testsDepth = false;  // a green is not as flat as an arrow
    }
    band->setPoints(arcPoints(radius, arcRange));
    hand->setPoints({{0, 0, radius * 0.24f}, {0, 0, radius * 1.08f}});
    head->setPoints({{0, 0, radius * 1.12f}, {0, 0, radius * 1.3f}});
    reset();
}

void AimingArrow::onEnterState(IBallLauncher& launchBallHandler, bool isReplayed) {
    isReplay = isReplayed;
    needleAttributes.setDirty();
    updateNeedleSpeedAttributes(launchBallHandler);
    reset();
}

void AimingArrow::reset() {
    isShown = false;
    node().setActive(false);
}

void AimingArrow::displayAccuracyMeter(bool isNowShown, double secondsAgo) {
    if (isShown == isNowShown) return;
    isShown = isNowShown;
    node().setActive(isShown);
    if (!isShown) return;
    isReplay ? needle.reset() : needle.setOff(secondsAgo);
    showAngle(0);
    if (!isReplay) eventBus().Publish(needle.state);
    UISounds::playSfx("GP_SwingBegin");
}

void AimingArrow::setDirection(const Vec3& direction, float angleScale) {
    const Vec3 level(direction.x, 0, direction.z);
    if (glm::length(level) > Ball::EPSILON) node().setRotation(lookRotation(level) * eulerRotation({-tilt, 0, 0}));
    head->opacity = 1 - paleAtMost * angleScale;
}

void AimingArrow::setStraightZone(float accuracy) {
    if (std::exchange(straightZone, accuracy) != accuracy) middle->setPoints(arcPoints(radius, accuracy * arcRange));
}

void AimingArrow::updateNeedleSpeedAttributes(IBallLauncher& launchBallHandler) {
    if (isReplay) return;
    const float speed = launchBallHandler.getNeedleSpeed(),
                share = launchBallHandler.getOverPowerNeedleSpeedPercent() / 100;
    needleAttributes.setNeedleSpeed(speed);
    needleAttributes.setOverPowerNeedleSpeedPercent(share * share * speed);
    if (!needleAttributes.isDirty()) return;
    eventBus().Publish(needleAttributes);
    needleAttributes.clearDirty();
}

float AimingArrow::getAccuracy() {
    if (needle.advance(needleAttributes.getNeedleSpeed()) && !isReplay) eventBus().Publish(needle.state);
    const float angle = needle.angle();
    if (Needle::isAboutToPassMiddle(accuracyAngle, angle)) {
        UISounds::playSfx("GP_SwingMeterHeartbeat");
        if (!isReplay) eventBus().Publish(needle.state);
    }
    showAngle(angle);
    return angle / arcRange;
}

void AimingArrow::showAngle(float angle) {
    accuracyAngle = angle;
    hand->node().setLocalAngles({0, angle, 0});
}

float AimingArrow::stoppedAt() const { return accuracyAngle / arcRange; }

void AimingArrow::stopNeedle(double secondsAgo) {
    needle.goBack(secondsAgo);
    showAngle(needle.angle());
    needle.state.isActive = false;
    eventBus().Publish(needle.state);
}

void AimingArrow::updateNeedlePosition(const NeedlePositionUpdateEvent& recorded) {
    needle.state = recorded;
    showAngle(needle.angle());
}

float AimingArrow::getScale(const Node& node, const Camera* camera, float idealFrustumHeight) {
    if (!camera) return 1;
    const float depth = std::abs(glm::dot(camera->node().position() - node.position(), camera->node().forward()));
    return depth * 2 * tangent(camera->field / 2 * degrees) / idealFrustumHeight;
}

// On a short putt the arc or the arrow's head would lie over the cup: there it is larger or smaller, whatever is nearer.
float AimingArrow::sizeBesideCup(const Camera& camera, float scale) const {
    constexpr float tip = 1.3f, room = 0.03f;  // radii; share of the picture's height: half the band, and the cup
    constexpr float largest = 1.9f, smallest = 0.5f, step = 0.05f;
    const Ball& ball = *golfer->ball;
    const Vec3 way = ball.holePosition - ball.position(), level(way.x, 0, way.z);
    if (glm::length(level) <= Ball::EPSILON) return 1;
    const Quat turn = lookRotation(level) * eulerRotation({-tilt, 0, 0});
    const float height = world().part<Scenery>().screenSize().y, cup = camera.toScreen(ball.holePosition).y;
    auto isFree = [&](float size) {
        auto at = [&](float radii) {
            return camera.toScreen(node().position() + turn * Vec3(0, 0, radii * radius * scale * size)).y;
        };
        return cup > at(tip) + room * height || cup < at(1) - room * height;
    };
    for (float change = 0; change <= largest - 1; change += step) {
        if (isFree(1 + change)) return 1 + change;
        if (1 - change >= smallest && isFree(1 - change)) return 1 - change;
    }
    return 1;
}

void AimingArrow::lateUpdate() {
    const auto* cameras = GolfCameraManager::instance();
    const Camera* camera = cameras ? cameras->CurrentCamera() : nullptr;
    if (!isShown || !camera || !golfer || !golfer->ball) return;
    node().setPosition(golfer->ball->position() + up * offset);
    const float scale = getScale(node(), camera, idealFrustumHeight);
    node().setLocalScale(Vec3(scale * sizeBesideCup(*camera, scale)));
}

}
