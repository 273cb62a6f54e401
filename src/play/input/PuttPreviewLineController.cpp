/*
 * Simulates the putt being aimed and shows how it would go: a line along its path, a color, a
 * sound, a beam at the hole and a marker near the line's end. Each call of renderPuttPreviewLine
 * runs the simulation anew and passes the recorded roll on to draw, and reset hides the result
 * again. The slopes are separate: showSlopes only sets a flag, toward which lateUpdate fades the
 * ground marks. Nothing is simulated until there is a golfer with a ball.
 */
#include "play/input/PuttPreviewLineController.h"

#include "physics/course/CourseManager.h"
#include "physics/shots/ShotDefault.h"
#include "physics/simulation/SimulationManager.h"
#include "presentation/course/HoleScenery.h"
#include "presentation/effects/GenericPSEffect.h"
#include "ui/theme/UISounds.h"

namespace Game {

static const ComponentClass<PuttPreviewLineController> puttPreviewLineControllerClass("PuttPreviewLineController");
static const ComponentClass<PuttEndMarker> puttEndMarkerClass("PuttEndMarker");

// Feet per second over the cup. A faster ball often jumps out of it again.
static constexpr float fastestThatDrops = 6;

// How fast the ball is where it comes nearest to the cup.
static float speedAt(const Vec3& cup, const ShotReplayDataModel& roll) {
    // Treats the roll as straight pieces between snapshots and finds the nearest point on each.
    // With fewer than two snapshots the speed is 0.
    const auto& snapshots = roll.getSnapshots();
    float nearest = std::numeric_limits<float>::max(), speed = 0;
    for (std::size_t i = 1; i < snapshots.size(); ++i) {
        const SnapshotData &from = *snapshots[i - 1], &to = *snapshots[i];
        const Vec3 way = to.position - from.position;
        // The share of the piece at which the cup is nearest, kept within its ends. From x = 0 to
        // x = 2 with the cup at x = 1.5 and 1 to the side, it is 3 / 4 = 0.75; a speed falling
        // from 4 to 2 along it gives 2.5. The lower bound avoids dividing by 0 where the ball did
        // not move.
        const float share =
            glm::clamp(glm::dot(cup - from.position, way) / std::max(glm::dot(way, way), 1e-6f), 0.0f, 1.0f);
        const float far = glm::distance(cup, from.position + way * share);
        if (far < nearest) nearest = far, speed = glm::length(glm::mix(from.velocity, to.velocity, share));
    }
    return speed;
}

void PuttPreviewLineController::describe(Fields<PuttPreviewLineController>& f) {
    f("puttEndMarker", &PuttPreviewLineController::puttEndMarker);
    f("puttBeamEffect", &PuttPreviewLineController::puttBeamEffect);
    f("normalColor", &PuttPreviewLineController::normalColor);
    f("overShotPuttColor", &PuttPreviewLineController::overShotPuttColor);
    f("offsetTrailFeet", &PuttPreviewLineController::offsetTrailFeet);
    f("beginEndFadePercent", &PuttPreviewLineController::beginEndFadePercent);
}

PuttPreviewLineController* PuttPreviewLineController::current() {
    return CourseManager::partOf<PuttPreviewLineController>(&CourseManager::PuttPreviewLine);
}

void PuttPreviewLineController::created() {
    lineRenderer = node().getOrAdd<LineRenderer>();
    reset();
}

void PuttPreviewLineController::renderPuttPreviewLine(const std::function<void(PuttPreviewSimResults)>& onSimComplete) {
    if (!golfer || !golfer->ball) return;
    visible = true;
    try {
        constexpr float fidelity = 0.2f;  // feet
        const Ball& ball = *golfer->ball;
        ShotSetupDataModel& setup = *golfer->shotSetupData;
        // This changes the golfer's own setup, so the shot stays there afterwards. The simulation
        // below gets a copy.
        setup.shot = std::make_shared<ShotDefault>(setup.aimPosition - ball.position());
        BallSimConfig config = BallSimConfig::createDefault();
        config.type = BallSimType::Putt;
        config.ignoreOpenCup = true;
        ShotRecorder recorder(fidelity);
        const auto sim = SimulationManager::instance()->simulateImmediately(
            "PuttPreviewSim", config, std::make_shared<ShotSetupDataModel>(setup), ball.position(), ball.holePosition,
            &recorder);
        // The outcome is judged here from the speed over the cup: 5 feet per second sinks, 7
        // overshoots, and a roll that never was over the cup misses at any speed.
        const bool isPast = sim->wasOverCup && speedAt(ball.holePosition, *recorder.replay) > fastestThatDrops;
        const bool drops = sim->wasOverCup && !isPast;
        // Sounds only when the aim turns into one that sinks, not on each call while it stays so.
        if (!std::exchange(willSink, drops) && drops) UISounds::playSfx("GP_PuttAimAlign");
        if (onSimComplete)
            onSimComplete(drops    ? PuttPreviewSimResults::WILL_SINK
                          : isPast ? PuttPreviewSimResults::OVERSHOOT
                                   : PuttPreviewSimResults::MISS);
        changeColor(isPast ? overShotPuttColor : normalColor);
        showBeam(drops, ball.holePosition);
        draw(*recorder.replay, ball.holePosition);
    } catch (const std::exception&) {
        // The first failure after a reset goes on to the caller. Later ones are swallowed, so an
        // aim that is drawn again and again does not throw each time.
        if (std::exchange(bubbleUpSimExceptions, false)) throw;
    }
}

void PuttPreviewLineController::draw(const ShotReplayDataModel& replay, const Vec3& hole) {
    std::vector<Vec3> line;
    for (const auto& snapshot : replay.getSnapshots()) line.push_back(snapshot->position);
    // The marker gets the whole line, before its beginning is cut off, because it measures from
    // the ball.
    if (puttEndMarker) puttEndMarker->onDrawingPuttPreviewLine(hole, line);
    // The line begins beside the ball, not in it.
    std::size_t first = 0;
    while (first + 1 < line.size() && glm::distance(line[first + 1], line[0]) < offsetTrailFeet) ++first;
    // With an offset of 0.5 and points 0.2 apart, the points at 0 and 0.2 go and the line begins
    // at 0.4, the last one within the offset. At least one point stays unless the line was empty.
    line.erase(line.begin(), line.begin() + std::ptrdiff_t(first));
    lineRenderer->setPoints(std::move(line));
    // The caller's onSimComplete may have called reset meanwhile; then the line stays hidden.
    lineRenderer->setEnabled(visible);
}

void PuttPreviewLineController::showBeam(bool isShown, const Vec3& hole) {
    constexpr bool fades = true, endsByItself = false;
    if (puttBeamEffect) puttBeamEffect->activate(isShown, hole, engine::up, normalColor, fades, endsByItself);
}

void PuttPreviewLineController::changeColor(const Color& color) {
    constexpr Seconds duration{0.5};
    // Compared with the target, not with the color shown: repeated calls during a change would
    // otherwise start it over each time.
    if (color == targetColor) return;
    targetColor = color;
    colorChange.kill();
    // Starts from the color shown at this moment, so a change of mind halfway causes no jump.
    colorChange = tween(this, shownColor, color, duration, [this](const Color& shown) { applyColor(shown); });
}

void PuttPreviewLineController::applyColor(const Color& color) {
    shownColor = color;
    // The color is full up to beginEndFadePercent, a share from 0 to 1, and fades out from there.
    // At 0.8 the last fifth of the line fades.
    lineRenderer->colors = Gradient({{0, color}, {beginEndFadePercent, color}, {1, color.withAlpha(0)}});
}

// Needs the lineRenderer, so created gets that first. The slopes are left as they are.
void PuttPreviewLineController::reset() {
    visible = willSink = false;
    bubbleUpSimExceptions = true;
    colorChange.kill();
    // Target and shown color are set together; otherwise changeColor could take a color for
    // reached that is not shown.
    targetColor = normalColor;
    applyColor(normalColor);
    lineRenderer->clear();
    lineRenderer->setEnabled(false);
    if (puttEndMarker) puttEndMarker->setActive(false);
    if (puttBeamEffect) showBeam(false, puttBeamEffect->node().position());
}

void PuttPreviewLineController::showSlopes(bool isShown) { slopesShown = isShown; }

void PuttPreviewLineController::lateUpdate() {
    constexpr float fadeTime = 0.4f;  // seconds
    const float target = slopesShown && golfer && golfer->ball ? 1.0f : 0.0f;
    // Only a fully hidden state stops here. At full opacity the work goes on, so the marks follow
    // the ball and the hole.
    if (slopeOpacity == target && target == 0) return;
    const float step = world().time.delta / fadeTime;
    // A frame of 0.1 seconds moves the opacity by 0.25, so a full fade takes four of them. The
    // bounds keep it from passing the target.
    slopeOpacity =
        target > slopeOpacity ? std::min(target, slopeOpacity + step) : std::max(target, slopeOpacity - step);
    GroundMarks* marks = groundMarks();
    if (!marks) return;
    // While fading out the last places are kept, since the golfer or the ball may already be gone.
    if (target > 0) marks->putt = GroundMarks::Putt{golfer->ball->position(), golfer->ball->holePosition};
    if (marks->putt) marks->putt->opacity = slopeOpacity;
    if (slopeOpacity == 0) marks->putt.reset();
}

// No lateUpdate will finish a fade now, so the marks go at once.
void PuttPreviewLineController::disabled() {
    slopeOpacity = 0;
    if (GroundMarks* marks = groundMarks()) marks->putt.reset();
}

void PuttEndMarker::created() {
    // Inactive nodes are searched too, so a marker that starts switched off is found.
    marker = node().findBelow<Renderer>(Inactive::Include);
    setAlpha(0);
}

void PuttEndMarker::onDrawingPuttPreviewLine(const Vec3& flagPosition, const std::vector<Vec3>& line) {
    if (line.empty()) return setActive(false);
    const Vec3 &start = line.front(), &end = line.back();
    const bool isFar = glm::distance(start, flagPosition) > MIN_DIST_BETWEEN_BALL_AND_FLAG;
    const bool isHigher = end.y - start.y >= MIN_ELEVATION;
    // Hidden when the line is too short, or when the ball lies near the flag and the line does not
    // climb enough. A climb shows the marker even close to the flag.
    if (glm::distance(start, end) <= MIN_LINE_DIST_FROM_BALL || (!isFar && !isHigher)) return setActive(false);
    auto isAway = [&](const Vec3& place) { return glm::distance(place, end) >= MARKER_DIST_FROM_END_OF_LINE; };
    // Searches backward from the end for the first point far enough from it. With a distance of 2
    // and points at 0, 2, 4 and 5 feet, 5 and 4 are too near and the marker stands at 2. If none
    // is far enough, it stands at the start.
    const auto found = std::find_if(line.rbegin(), line.rend(), isAway);
    node().setPosition(found == line.rend() ? start : *found);
    setActive(true);
}

void PuttEndMarker::setActive(bool isActive) {
    constexpr Seconds duration{0.3};
    const float target = isActive ? 1.0f : 0.0f;
    // Each drawn line calls this; without the check the fade would start again every time.
    if (target == targetAlpha) return;
    targetAlpha = target;
    fade.kill();
    fade = tween(this, alpha, target, duration, [this](float value) { setAlpha(value); });
}

void PuttEndMarker::setAlpha(float value) {
    alpha = value;
    if (!marker) return;
    marker->values.set("_Intensity", value);
    // At 0 the renderer is switched off instead of drawing something invisible.
    marker->setEnabled(value > 0);
}

}
