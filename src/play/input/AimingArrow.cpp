/*
 * Shows the putting arrow with its accuracy needle, and the line to the pulling finger. Entering
 * the state sets the needle's speed, displayAccuracyMeter starts it, and getAccuracy then moves it
 * on a frame per call until stopNeedle fixes where it was let go. In a live putt the needle's
 * changes go out as events; in a replay, recorded events are fed back in and set it. lateUpdate
 * places and sizes the arrow while it is shown, and showResult leaves it standing briefly in the
 * colour of the grade.
 */
#include "play/input/AimingArrow.h"

#include "camera/GolfCameraManager.h"
#include "engine/math/Functions.h"
#include "physics/ground/Cup.h"
#include "play/input/Golfer.h"
#include "ui/theme/UISounds.h"

namespace Game {

static const ComponentClass<AimingArrow> aimingArrowClass("AimingArrow");
static const ComponentClass<PuttPullBackLine> puttPullBackLineClass("PuttPullBackLine");

namespace {

constexpr float puttRange = 40;  // degrees to each side
constexpr float tilt = 40;       // degrees that the arrow leans up from the green, towards the eye
constexpr float paleAtMost = 0.65f;

// Gives 25 points on a level arc around +z, from -angle to +angle. For 40 degrees, point 0 lies at
// -40, point 6 at -20 and point 12 straight ahead.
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
    // Must be kept before the reset below, which paints the band with these colours.
    bandColors = band->colors;
    band->setPoints(arcPoints(radius, puttRange));
    hand->setPoints({{0, 0, radius * 0.24f}, {0, 0, radius * 1.08f}});
    head->setPoints({{0, 0, radius * 1.12f}, {0, 0, radius * 1.3f}});
    reset();
}

void AimingArrow::onEnterState(IBallLauncher& launchBallHandler, bool isReplayed) {
    // Set before the speed update, which does nothing in a replay. Marking the attributes dirty
    // makes a live putt publish them even if the speed is the same as last time.
    isReplay = isReplayed;
    needleAttributes.setDirty();
    updateNeedleSpeedAttributes(launchBallHandler);
    reset();
}

void AimingArrow::reset() {
    isShown = false;
    endResult();
    node().setActive(false);
}

void AimingArrow::displayAccuracyMeter(bool isNowShown, double secondsAgo) {
    // Repeated calls must not start the needle again in the middle of a putt.
    if (isShown == isNowShown) return;
    isShown = isNowShown;
    // The timer of the last result would otherwise fire during this putt and hide the arrow.
    endResult();
    node().setActive(isShown);
    if (!isShown) return;
    isReplay ? needle.reset() : needle.setOff(secondsAgo);
    showAngle(0);
    if (!isReplay) eventBus().Publish(needle.state);
    UISounds::playSfx("GP_SwingBegin");
}

void AimingArrow::setDirection(const Vec3& direction, float angleScale) {
    const Vec3 level(direction.x, 0, direction.z);
    // A direction straight up or down has no heading, so the arrow keeps its earlier one.
    if (glm::length(level) > Ball::EPSILON) node().setRotation(lookRotation(level) * eulerRotation({-tilt, 0, 0}));
    head->opacity = 1 - paleAtMost * angleScale;
}

void AimingArrow::setStraightZone(float accuracy) {
    if (std::exchange(straightZone, accuracy) != accuracy) middle->setPoints(arcPoints(radius, accuracy * puttRange));
}

void AimingArrow::updateNeedleSpeedAttributes(IBallLauncher& launchBallHandler) {
    if (isReplay) return;
    const float speed = launchBallHandler.getNeedleSpeed(),
                share = launchBallHandler.getOverPowerNeedleSpeedPercent() / 100;
    needleAttributes.setNeedleSpeed(speed);
    // The share counts squared: at speed 10 and 80 percent, the overpower speed is 0.64 * 10 =
    // 6.4.
    needleAttributes.setOverPowerNeedleSpeedPercent(share * share * speed);
    if (!needleAttributes.isDirty()) return;
    eventBus().Publish(needleAttributes);
    needleAttributes.clearDirty();
}

float AimingArrow::getAccuracy() {
    if (needle.advance(needleAttributes.getNeedleSpeed()) && !isReplay) eventBus().Publish(needle.state);
    const float angle = needle.angle();
    // Compares the angle of the last call with the new one, so showAngle, which overwrites the old
    // angle, has to come afterwards.
    if (Needle::isAboutToPassMiddle(accuracyAngle, angle)) {
        UISounds::playSfx("GP_SwingMeterHeartbeat");
        if (!isReplay) eventBus().Publish(needle.state);
    }
    showAngle(angle);
    return angle / puttRange;
}

void AimingArrow::showAngle(float angle) {
    accuracyAngle = angle;
    hand->node().setLocalAngles({0, angle, 0});
}

float AimingArrow::stoppedAt() const { return accuracyAngle / puttRange; }

void AimingArrow::stopNeedle(double secondsAgo) {
    needle.goBack(secondsAgo);
    showAngle(needle.angle());
    needle.state.isActive = false;
    eventBus().Publish(needle.state);
}

void AimingArrow::showResult(PuttingShotType grade) {
    constexpr Seconds stays{0.5};
    colorBand(Gradient({{0, grade == PuttingShotType::PERFECT ? Palette::brass
                            : grade == PuttingShotType::GREAT ? Palette::litMown
                                                              : Palette::stone}}));
    head->opacity = 0;
    // Sets the node active but not isShown: while that is false, lateUpdate leaves the arrow where
    // the ball lay, even if the ball rolls away.
    node().setActive(true);
    resultStays = callLater(this, stays, [this] { reset(); });
}
void AimingArrow::endResult() {
    resultStays.kill();
    colorBand(bandColors);
}
void AimingArrow::colorBand(const Gradient& colors) {
    band->colors = colors;
    band->setPoints(band->points());  // made anew
}

void AimingArrow::updateNeedlePosition(const NeedlePositionUpdateEvent& recorded) {
    needle.state = recorded;
    showAngle(needle.angle());
}

float AimingArrow::getScale(const Node& node, const Camera* camera, float idealFrustumHeight) {
    if (!camera) return 1;
    // Depth is measured along the view direction, not straight to the node, because the height of
    // the view depends on that alone. With a field of 90 degrees and a depth of 30, the view is 60
    // feet high; an ideal height of 30 gives scale 2.
    const float depth = std::abs(glm::dot(camera->node().position() - node.position(), camera->node().forward()));
    return depth * 2 * tangent(camera->field / 2 * degrees) / idealFrustumHeight;
}

// On a short putt, the arc or the arrow's head would cover the cup. Then the arrow becomes a little larger or smaller,
// whichever change is less.
float AimingArrow::sizeBesideCup(const Camera& camera, float scale) const {
    constexpr float tip = 1.3f, inside = 0.9f;               // radii: of the arrow's head, and of the arc's inner edge
    constexpr float rim = 1.3f * Cup::radius, gap = 0.005f;  // feet; share of the picture's height
    constexpr float largest = 1.9f, smallest = 0.5f, step = 0.05f;
    const Ball& ball = *golfer->ball;
    const Vec3 way = ball.holePosition - ball.position(), level(way.x, 0, way.z);
    if (glm::length(level) <= Ball::EPSILON) return 1;
    const Quat turn = lookRotation(level) * eulerRotation({-tilt, 0, 0});
    const float room = gap * world().part<Scenery>().screenSize().y;
    const float front = camera.toScreen(ball.holePosition - normalized(level) * rim).y;
    const float back = camera.toScreen(ball.holePosition + normalized(level) * rim).y;
    auto isFree = [&](float size) {
        auto at = [&](float radii, float aside) {  // the arc falls off to both sides
            const float far = radii * radius * scale * size;
            // The point on the circle that lies `aside` from the middle line. The lower bound of 0
            // keeps the root valid if the circle is smaller than that.
            const Vec3 place(aside, 0, std::sqrt(std::max(far * far - aside * aside, 0.0f)));
            return camera.toScreen(node().position() + turn * place).y;
        };
        // The cup is free if its near rim appears beyond the arrow's tip, or its far rim on the
        // ball's side of the arc's inner edge.
        return front > at(tip, 0) + room || back < at(inside, rim) - room;
    };
    // Sizes are tried outwards from 1: 1.05, 0.95, 1.1, 0.9 and so on, so the first fit is the
    // smallest change. Past 0.5 only larger ones remain, and if none fits the size stays 1.
    for (float change = 0; change <= largest - 1; change += step) {
        if (isFree(1 + change)) return 1 + change;
        if (1 - change >= smallest && isFree(1 - change)) return 1 - change;
    }
    return 1;
}

// If the ball lies near an edge of the picture, the arc is made small enough to fit in.
float AimingArrow::sizeInPicture(const Camera& camera, float scale) const {
    constexpr float margin = 0.02f, halfOfArc = 0.7f;  // of the picture's width; radii
    const float width = world().part<Scenery>().screenSize().x, ball = camera.toScreen(node().position()).x;
    const Vec3 end = node().position() + camera.node().rotation() * right * (halfOfArc * radius * scale);
    // In a picture 1000 wide with the ball at 100, the room is 100 - 20 = 80; a half arc that
    // takes 160 gets size 0.5. A ball outside the picture gives negative room, and so size 0.
    const float room = std::min(ball, width - ball) - margin * width;
    return std::max(room, 0.0f) / std::max(std::abs(camera.toScreen(end).x - ball), 1.0f);
}

void AimingArrow::lateUpdate() {
    const Camera* camera = GolfCameraManager::filming();
    if (!isShown || !camera || !golfer || !golfer->ball) return;
    // The position comes first, since the scale and both size limits are worked out from it.
    node().setPosition(golfer->ball->position() + up * offset);
    const float scale = getScale(node(), camera, idealFrustumHeight);
    // The smaller size wins, so fitting into the picture goes before keeping clear of the cup.
    node().setLocalScale(Vec3(scale * std::min(sizeBesideCup(*camera, scale), sizeInPicture(*camera, scale))));
}

// --- the line between ball and finger

static constexpr Seconds fadeInTime{0.2}, fadeOutTime{0.1};

void PuttPullBackLine::describe(Fields<PuttPullBackLine>& f) { f("ballLine", &PuttPullBackLine::ballLine); }

void PuttPullBackLine::created() {
    ballLine->opacity = 0;
    ballLine->ownMaterial().testsDepth = false;
}

void PuttPullBackLine::displayPullBackLine(bool isShown) {
    if (std::exchange(isShowing, isShown) == isShown) return;
    lineTween.kill();
    // Starts from the present opacity, so a fade that is reversed halfway goes back without a
    // jump.
    lineTween = tween(this, ballLine->opacity, isShown ? 1.0f : 0.0f, isShown ? fadeInTime : fadeOutTime,
                      [this](float opacity) { ballLine->opacity = opacity; });
}

void PuttPullBackLine::setPositions(const Vec3& start, const Vec3& end) { ballLine->setPoints({start, end}); }

}
