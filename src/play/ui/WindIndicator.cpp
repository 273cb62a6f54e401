/*
 * Shows a wind's speed and direction, either steady or wandering within a seeded range. setWind
 * works out the range and, for each value that has room to move, starts a routine that feeds
 * setWindSpeed or setWindAngle frame by frame. Those two setters keep the shown wind and pass it
 * on to the flag. The arrow is turned again on each update, since the camera may have moved.
 */
#include "play/ui/WindIndicator.h"

#include "camera/GolfCameraManager.h"
#include "core/text/Translation.h"
#include "engine/math/Functions.h"
#include "engine/random/Random.h"
#include "engine/text/PlainText.h"
#include "physics/course/CourseManager.h"
#include "play/ui/GolfTextUtil.h"
#include "presentation/effects/Flag.h"
#include "ui/theme/GameColors.h"

namespace Game {

static const ComponentClass<WindIndicator> windIndicatorClass("WindIndicator");

namespace {

constexpr float fullTurn = 360, halfTurn = 180;
// Steps grow and shrink with the range: one of 15 degrees is crossed with half the steps of one of
// 30, so both take about as long.
constexpr float tunedAngle = 30, tunedSpeed = 3;                  // the steps below are meant for ranges of this size
constexpr float leastSpeedStep = 0.002f, mostSpeedStep = 0.009f;  // in a frame
constexpr float farthestSpeedTarget = 0.3f;
constexpr float leastAngleStep = 0.25f, mostAngleStep = 0.3f;  // degrees in a frame
constexpr float tolerance = 0.01f;

Random& random() { return World::current().part<Random>(); }
bool oneInThree() { return random().between(1, 4) == 1; }
Seconds waitBetween(float least, float most) { return Seconds(random().between(least, most)); }

// Stops exactly on the target instead of stepping past it, so a value does not swing to and fro
// around it.
float towards(float value, float target, float step) {
    return value < target ? std::min(value + step, target) : std::max(value - step, target);
}

// A random range of that width which contains the value.
Pair<float, float> rangeAround(float value, float width, float least, Random& random) {
    // No random number is drawn here, so without angle jitter the speed gets the first number of
    // the seed.
    if (width <= 0) return {value, value};
    // Value 5, width 3 and a draw of 0.5 give 3.5 to 6.5. Value 1 would start at -0.5, so with a
    // least of 0 the range moves up to 0 to 3: it keeps its width and still holds the value.
    const float low = std::max(value - random.unit() * width, least);
    return {low, low + width};
}

}

void WindIndicator::describe(Fields<WindIndicator>& f) {
    f("windArrowRect", &WindIndicator::windArrowRect);
    f("windSpeedLabel", &WindIndicator::windSpeedLabel);
}

WindIndicator::Range WindIndicator::generateWindRange(const Wind& baseWind, const WindIndicatorParameters& parameters) {
    Range range{baseWind.forNextShot(), baseWind.forNextShot()};
    if (parameters.angleJitter <= 0 && parameters.magnitudeJitter <= 0) return range;
    // A generator of its own makes the range depend on the seed and not on earlier draws
    // elsewhere. Angles are drawn before speeds; swapping them would change the wind that a seed
    // stands for.
    Random seeded(std::uint64_t(parameters.jitterSeed));
    const auto angles =
        rangeAround(baseWind.angle, parameters.angleJitter, std::numeric_limits<float>::lowest(), seeded);
    const auto speeds = rangeAround(baseWind.speed, parameters.magnitudeJitter, 0, seeded);
    range.first.angle = angles.first, range.second.angle = angles.second;
    range.first.speed = speeds.first, range.second.speed = speeds.second;
    return range;
}

void WindIndicator::setWind(const Wind& newWind, const WindIndicatorParameters& parameters, bool transition) {
    const Range range = generateWindRange(newWind, parameters);
    node().setActive(true);
    // The same range again leaves the routines running, so the values do not jump.
    if (windRange && windRange->first.isEquals(range.first) && windRange->second.isEquals(range.second)) return;
    windRange = range;
    // Both old routines must stop before new ones start, or two would write the same value in
    // turn.
    stopRoutine(speedRoutine);
    stopRoutine(angleRoutine);
    const Wind &low = range.first, &high = range.second;
    // A range without width is shown directly. It must not reach wanderSpeed, which divides by a
    // scale that would then be zero.
    if (low.speed == high.speed)
        setWindSpeed(low.speed);
    else
        speedRoutine = startRoutine(
            wanderSpeed(transition ? wind.speed : random().between(low.speed, high.speed), low.speed, high.speed));
    if (low.angle == high.angle)
        setWindAngle(low.angle);
    else
        angleRoutine = startRoutine(
            wanderAngle(transition ? wind.angle : random().between(low.angle, high.angle), low.angle, high.angle));
}

Routine WindIndicator::wanderSpeed(float speed, float low, float high) {
    const float scale = (high - low) / tunedSpeed, spare = mostSpeedStep - leastSpeedStep / (2 * scale);
    for (;;) {
        // The next target lies near the present speed, so the wind drifts rather than leaps. In a
        // range of 5 to 8 the reach is 0.3: from 5.1 the draw runs from 4.8 to 5.4, and anything
        // below 5 becomes 5. A speed from outside the range, possible after a transition, is drawn
        // into it.
        const float reach = farthestSpeedTarget * scale,
                    target = std::clamp(random().between(speed - reach, speed + reach), low, high),
                    haste = random().between(spare + leastSpeedStep, mostSpeedStep - spare),
                    isThere = tolerance + (oneInThree() ? std::abs(haste) : 0);
        float step = random().between(leastSpeedStep * scale, mostSpeedStep * scale);
        // The body runs at least once, so each round gives up a frame. Otherwise a target that is
        // already near, with the wait below left out, could loop without ever yielding.
        do {
            // The step closes half its distance to haste in each frame, which changes the pace
            // smoothly. The lower limit keeps it above zero, so the target is reached.
            step = std::max((step + haste) / 2, leastSpeedStep * scale);
            speed = towards(speed, target, step);
            setWindSpeed(speed);
            co_await endOfFrame();
        } while (std::abs(speed - target) > isThere);
        if (!oneInThree()) co_await wait(waitBetween(0.5f, 3));
    }
}

Routine WindIndicator::wanderAngle(float angle, float low, float high) {
    const float scale = (high - low) / tunedAngle;
    for (;;) {
        // The target is moved by whole turns until it is at most half a turn away, so the arrow
        // takes the short way. From 350 to 10 the target becomes 370, a walk of 20 degrees instead
        // of 340.
        float target = random().between(low, high);
        const float step = random().between(leastAngleStep * scale, mostAngleStep * scale);
        while (target - angle > halfTurn) target -= fullTurn;
        while (angle - target > halfTurn) target += fullTurn;
        while (std::abs(angle - target) > tolerance) {
            angle = towards(angle, target, step);
            setWindAngle(angle);
            co_await endOfFrame();
        }
        // This wait is never left out, because the loop above may end without giving up a frame.
        co_await wait(waitBetween(0.001f, 0.2f));
    }
}

void WindIndicator::setWindSpeed(float speed) {
    const float shown = std::nearbyint(speed * 10) / 10;
    // Changes too small for the shown decimal end here, so the kept speed and the flag move only
    // when the text does: 3.12 to 3.14 stays at 3.1.
    if (displaySpeed == shown) return;
    displaySpeed = shown;
    windArrowRect->node().setActive(shown > 0);  // calm air has no direction
    windSpeedLabel->setText(GolfTextUtil::getDecimalText(shown, 1) + " " + translate("game", "wind.unit"));
    wind.speed = speed;
    if (Flag* flag = Flag::current()) flag->setWind(wind);
}

void WindIndicator::setWindAngle(float angleOffNorth) {
    const auto* courses = CourseManager::instance();
    if (!courses || !courses->CurrentHole) return;
    // Wandering and jitter can leave the circle, so the angle is brought back to 0 up to 360: 370
    // becomes 10, and -20 becomes 340.
    angleOffNorth = std::fmod(angleOffNorth, fullTurn);
    if (angleOffNorth < 0) angleOffNorth += fullTurn;
    wind.setAngle(angleOffNorth, courses->CurrentHole->GetNorth());
    if (Flag* flag = Flag::current()) flag->setWind(wind);
    // The arrow is turned at once rather than at the next update.
    update();
}

// Turns the arrow to the player's view.
void WindIndicator::update() {
    const auto* cameras = GolfCameraManager::instance();
    const Node* eye = cameras ? cameras->CurrentCameraTransform() : nullptr;
    if (!eye) return;
    const Vec3 ahead = eye->forward();
    // These are the wind's parts across and along the view on the ground; height plays no role.
    // Looking along z with the wind along x gives 1 and 0, so 90 degrees, and the arrow is set to
    // -90.
    const float toTheRight = ahead.z * wind.dir.x - ahead.x * wind.dir.z,
                along = ahead.x * wind.dir.x + ahead.z * wind.dir.z;
    windArrowRect->node().setLocalAngles({0, 0, -arcTangent2(toTheRight, along) * toDegrees});
}

void WindIndicator::setWindSpeedColor(const Picture* windResistanceImage) {
    const SpritePointer shown = windResistanceImage ? windResistanceImage->sprite() : nullptr;
    const std::string sprite = shown ? shown->path : "";
    // The same sprite keeps its color. Without a sprite the code goes on, and the label turns
    // white.
    if (!sprite.empty() && sprite == lastWindSprite) return;
    lastWindSprite = sprite;
    constexpr Color colors[] = {GameColors::wind1, GameColors::wind2, GameColors::wind3, GameColors::wind4,
                                GameColors::wind5};
    Color color = GameColors::white;
    // The end of the sprite's path picks the color, counted from 1: an ending of 3 takes the
    // third. A path that matches none stays white.
    for (int i = 0; i < 5; ++i)
        if (sprite.ends_with("WindResistence" + std::to_string(i + 1))) color = colors[i];
    windSpeedLabel->setColor(color);
}

}
