/*
 * Turns the roll of one ball into lines on the ground. In each frame update asks what the moving
 * ball rolls on, and a change of ground ends the current stretch. A stretch that has lasted long
 * enough and gone far enough gets a line from begin, which extend then draws on after the ball
 * until leaveGround cuts it. Lines that are cut stay in traces, where fadeSand later takes away
 * those in sand. traces exists only from created on, which must therefore come before the first
 * update.
 */
#include "presentation/ball/BallGroundTrailHandler.h"

#include "core/events/EventBus.h"
#include "core/events/Hear.h"
#include "physics/course/CourseManager.h"
#include "physics/ground/TerrainUtils.h"

namespace Game {

static const ComponentClass<BallGroundTrailHandler> ballGroundTrailHandler("BallGroundTrailHandler");

namespace {

// How a line follows the ball: feet between two points, and the turn that asks for one sooner.
struct Spacing {
    float least, most, turn;
};
// The turn is a cosine: 0.9 is about 26 degrees and 0.998 about 3.6, so the dew line, with points
// up to 4 feet apart, still follows slight bends.
constexpr Spacing inSand{0.2f, 0.8f, 0.9f}, inDew{0.5f, 4, 0.998f};
constexpr std::size_t mostSandPoints = 50, mostLines = 12;
constexpr double sandPointLives = 15;  // seconds, while the furrow grows
constexpr float jump = 5;              // feet: the ball was put somewhere else

const Spacing& spacingOf(BallTraces::Line::Kind kind) { return kind == BallTraces::Line::Kind::sand ? inSand : inDew; }

}

void BallGroundTrailHandler::created() {
    ball = node().findAbove<Ball>();
    traces.emplace(world());
    Ball::events().onBallLaunch.subscribe(this, [this](Ball& launched) {
        if (ball != &launched) return;
        isMoving = true;
        leaveGround();
    });
    Ball::events().onBallStopped.subscribe(this, [this](Ball& stopped) {
        if (ball != &stopped) return;
        isMoving = false;
        leaveGround();
    });
    hear<CourseManager::HoleLoadedEvent>(this,
                                         [this](const CourseManager::HoleLoadedEvent&) { removeAllGroundTrails(); });
}

void BallGroundTrailHandler::removeAllGroundTrails() {
    if (traces) traces->lines.clear();
    leaveGround();
}

// Ends the stretch but leaves its line as it is. The next one has to pass the test of time and
// distance again before it gets a line of its own.
void BallGroundTrailHandler::leaveGround() {
    rollsOn.reset();
    isDrawing = false;
    timeInRollState = 0;
}

void BallGroundTrailHandler::onBallMoved(const Vec3& from, const Vec3& to) {
    constexpr float another = 0.5f;  // feet
    // A shift of up to half a foot does not break the line; a larger one cuts it and starts the
    // wait before fading anew.
    if (glm::distance(from, to) <= another) return;
    timeStopped = 0;
    leaveGround();
}

std::optional<BallTraces::Line::Kind> BallGroundTrailHandler::groundThatIsRolledOn(GroundRaytraceResult& below) const {
    constexpr float oldest = 0.075f, range = 0.25f, touching = 0.1f;  // feet
    if (!isMoving) return {};
    below = ballGroundRaytracer->getRaytraceWithinDistance(oldest, range);
    if (!below.hasGroundInfo || below.distFromBottom > touching) return {};
    const TerrainType terrain = below.terrain;
    if (terrain == TerrainType::Bunker) return Line::Kind::sand;
    return TerrainUtils::isGrass(terrain) ? std::optional(Line::Kind::dew) : std::nullopt;
}

void BallGroundTrailHandler::update() {
    const float seconds = world().time.delta;
    timeStopped = isMoving ? 0 : timeStopped + seconds;
    GroundRaytraceResult below;
    const auto kind = groundThatIsRolledOn(below);
    if (kind != rollsOn) {
        leaveGround();
        rollsOn = kind;
        // Without a kind, this may be the default place. It does no harm: the start is read only
        // while there is a kind, and a new kind sets it again.
        startRollStatePos = below.groundHitPoint;
    }
    if (kind) {
        timeInRollState += seconds;
        const Vec3 place = below.groundHitPoint;
        const bool isLong = timeInRollState > minRollTimeToStartTrail &&
                            glm::distance(place, startRollStatePos) > minRollDistToStartTrail;
        // Dew is wiped off from the first touch on; sand is only furrowed by a ball that really rolls.
        if (!isDrawing && isLong) begin(*kind, *kind == Line::Kind::dew ? startRollStatePos : place);
        if (isDrawing) extend(place);
    }
    fadeSand();
}

// Both points start at the same place: the first is fixed, the second is the moving end that
// extend overwrites. bornAt belongs to the newest line only and must keep as many entries as that
// line has points.
void BallGroundTrailHandler::begin(Line::Kind kind, const Vec3& place) {
    isDrawing = true;
    auto& lines = traces->lines;
    if (lines.size() >= mostLines) lines.erase(lines.begin());
    lines.push_back({kind, {place, place}});
    bornAt.assign(2, world().time.game);
}

// The last point is the ball itself; it stays behind when the ball is far enough from the one before, or turns.
void BallGroundTrailHandler::extend(const Vec3& place) {
    Line& line = traces->lines.back();
    auto& points = line.points;
    const Vec3 last = points[points.size() - 2];
    const float far = glm::distance(last, place);
    // Starts afresh instead of drawing a stroke across the gap. begin changes the lines that line
    // and points refer into, so neither may be used after it.
    if (far > jump) return begin(line.kind, place);
    const Spacing& spacing = spacingOf(line.kind);
    const Vec3 before = points.size() > 2 ? normalized(last - points[points.size() - 3]) : Vec3(0);
    const bool isTurning = points.size() > 2 && glm::dot(before, normalized(place - last)) <= spacing.turn;
    points.back() = place;
    // In sand, 0.1 feet adds no point even in a sharp turn; 0.5 feet adds one only if the turn is
    // about 26 degrees or more; from 0.8 feet on, one is added anyway.
    if (far <= spacing.least || (far < spacing.most && !isTurning)) return;
    points.push_back(place);
    bornAt.push_back(world().time.game);
    if (line.kind == Line::Kind::dew) return;
    // The furrow loses its tail while it grows, but keeps two points, which extend needs to find
    // the one before the last.
    while (points.size() > 2 &&
           (points.size() > mostSandPoints || world().time.game - bornAt.front() > sandPointLives)) {
        points.erase(points.begin());
        bornAt.erase(bornAt.begin());
    }
}

void BallGroundTrailHandler::fadeSand() {
    if (isMoving || timeStopped < minTimeBeforeFadeTrail) return;
    // With a wait of 10 seconds and a fade of 4, a ball at rest for 12 seconds gives 1 - 2 / 4 =
    // 0.5; at 14 the furrows are removed. The lower bound keeps a fade time of zero from dividing
    // by zero.
    const float left = 1 - (timeStopped - minTimeBeforeFadeTrail) / std::max(trailFadeTime, 0.001f);
    if (left <= 0) std::erase_if(traces->lines, [](const Line& line) { return line.kind == Line::Kind::sand; });
    for (Line& line : traces->lines)
        if (line.kind == Line::Kind::sand) line.opacity = std::min(line.opacity, left);  // faded once, it stays so
}

}
