/*
 * Implements the tasks for the computer golfer: a shot from some place, a hole in a number of
 * strokes, or a shot to a distance. Random kinds keep their settings, which go into the JSON,
 * apart from the drawn values, which do not. Their `handleInit` lets the course choose its pin and
 * tee first, then draws again unless the test is locked. Strokes and distances are also drawn at
 * construction and after reading, but a place anywhere on the hole has to wait until the hole is
 * loaded.
 */
#include "debug/golfer/GameTest.h"

#include "debug/golfer/GameTestCreator.h"
#include "engine/random/Random.h"
#include "engine/text/PlainText.h"
#include "physics/course/CourseManager.h"
#include "physics/finders/ShotFinder.h"
#include "physics/ground/GolfPhysicsUtils.h"
#include "physics/ground/TerrainUtils.h"

namespace Game {

namespace {

// The generator is shared with the rest of the world, so adding or reordering draws changes all
// later random values.
Random& luck() { return World::current().part<Random>(); }
const char* yesOrNo(bool value) { return value ? "True" : "False"; }
std::string placeText(const Vec3& place) { return formatted("(%.3f,%.3f,%.3f)", place.x, place.y, place.z); }

}

// --- for all tests

std::string GameTest::ToString() const {
    // Stays empty without a policy; otherwise it reads, for example,
    // "GolfGame.GameModes.GameTest.PlayOnce".
    const std::string policy =
        playUntilCondition ? "GolfGame.GameModes.GameTest." + std::string(playUntilCondition->kind()) : "";
    // The inner parentheses build a `std::string` first. Without them two plain character
    // pointers, `kind()` and ":", would be added, which does not compile.
    return kind() + (":" + courseTestInfo.ToString()) + "(playUntil=" + policy + ")" + ownText();
}

// A policy is written without any members.
std::optional<Json> GameTest::writtenPolicy() const {
    return playUntilCondition ? std::optional(Json(Json::Object())) : std::nullopt;
}
void GameTest::readPolicy(std::optional<Json> json) {
    // Only the presence of a policy survives writing, not its kind or counts. Any policy is
    // therefore read back as `PlayOnce`, and an absent one as none.
    playUntilCondition = json ? std::make_shared<PlayOnce>(false) : nullptr;
}

std::shared_ptr<GameTest> GameTest::read(const Json& json) {
    // Members alone tell the kinds apart: `desiredStrokes` belongs only to the fixed stroke test,
    // `minBelowPar` only to the random one. A new kind must be added to this list and needs a set
    // of members that differs from all the others.
    static const KindsByMembers<GameTest> kinds(
        "test", {kindOf<GameTest, FixedSingleShotLocationTest>(),
                 kindOf<GameTest, RandomAroundSingleShotLocationTest>(), kindOf<GameTest, RandomSingleShotTestTest>(),
                 kindOf<GameTest, FixedStrokePlayTest>(), kindOf<GameTest, RandomStrokePlayTest>(),
                 kindOf<GameTest, FixedTieBreakerTest>(), kindOf<GameTest, RandomTieBreakerTest>()});
    return kinds.read(json);
}

// --- one shot from a given place

FixedSingleShotLocationTest::FixedSingleShotLocationTest(CourseTestInfo info, std::shared_ptr<PlayUntil> until,
                                                         const Vec3& ballStartLocation, const Vec3& ballEndLocation)
    : SingleShotLocationTest(std::move(info), std::move(until)),
      ballStartLocation(ballStartLocation),
      ballEndLocation(ballEndLocation) {}

void FixedSingleShotLocationTest::describe(Fields<FixedSingleShotLocationTest>& f) {
    describeBase(f);
    f("ballStartLocation", &FixedSingleShotLocationTest::ballStartLocation);
    f("ballEndLocation", &FixedSingleShotLocationTest::ballEndLocation);
}

std::string FixedSingleShotLocationTest::ownText() const {
    return "(ballStartLocation=" + placeText(ballStartLocation) + ")";
}

RandomAroundSingleShotLocationTest::RandomAroundSingleShotLocationTest(CourseTestInfo info,
                                                                       std::shared_ptr<PlayUntil> until,
                                                                       const Vec3& ballStartLocation,
                                                                       const Vec3& ballEndLocation,
                                                                       float maxDistanceFromPoint, bool isLocked)
    : FixedSingleShotLocationTest(std::move(info), std::move(until), ballStartLocation, ballEndLocation),
      isLocked(isLocked),
      maxDistanceFromPoint(maxDistanceFromPoint) {}

void RandomAroundSingleShotLocationTest::describe(Fields<RandomAroundSingleShotLocationTest>& f) {
    // Takes over the start and end places together with the members common to all tests, so
    // `describeBase` is not called again here.
    f.inherit<FixedSingleShotLocationTest>();
    f("isLocked", &RandomAroundSingleShotLocationTest::isLocked);
    f("maxDistanceFromPoint", &RandomAroundSingleShotLocationTest::maxDistanceFromPoint);
}

// Every place in the circle is equally likely.
void RandomAroundSingleShotLocationTest::setNewLocation() {
    // The area of a circle grows with the square of its radius, hence the root. With a maximum of
    // 20 feet, a draw of 0.25 gives 10 feet, and the circle within 10 feet is indeed a quarter of
    // the whole. Without the root, places would crowd around the centre.
    const float distance = maxDistanceFromPoint * std::sqrt(luck().unit()), turn = luck().between(0.0f, 360.0f);
    // The offset is level, so the new start keeps the height of the given point, whatever the
    // ground does there.
    drawnStart = ballStartLocation + rotation(turn, engine::up) * engine::forward * distance;
}

void RandomAroundSingleShotLocationTest::handleInit() {
    GameTest::handleInit();
    if (!isLocked) setNewLocation();
}

std::string RandomAroundSingleShotLocationTest::ownText() const {
    return FixedSingleShotLocationTest::ownText() +
           formatted("(maxDistanceFromPoint=%.2f)(isLocked=%s)", maxDistanceFromPoint, yesOrNo(isLocked));
}

// --- one shot from anywhere

RandomSingleShotTestTest::RandomSingleShotTestTest(CourseTestInfo info, std::shared_ptr<PlayUntil> until,
                                                   GameTestLocationType locationType, bool isLocked)
    : SingleShotLocationTest(std::move(info), std::move(until)), ILockableTest{isLocked}, locationType(locationType) {}

void RandomSingleShotTestTest::describe(Fields<RandomSingleShotTestTest>& f) {
    describeBase(f);
    f("locationType", &RandomSingleShotTestTest::locationType);
    f("isLocked", &RandomSingleShotTestTest::isLocked);
}

// Tells whether a place suits the wanted type. The place may be high in the air, as the terrain is
// looked up below it. Without borders every place counts as valid and only the terrain decides. A
// negative result of the green check means that the place is on no such green.
static bool fits(GameTestLocationType wanted, const Vec3& place, const BoundaryManager* borders) {
    const TerrainType terrain = GolfPhysicsUtils::GetTerrainBelowPosition(place);
    const bool isValid = !borders || !(borders->IsOutOfBound(place) || borders->isPointInHazard(place) ||
                                       borders->CheckPointInNonplayableGreen(place) >= 0);
    switch (wanted) {
        case GameTestLocationType::GREEN_ONLY: return isValid && TerrainUtils::isGreen(terrain);
        case GameTestLocationType::FAIRWAY_ONLY: return isValid && TerrainUtils::isFairway(terrain);
        case GameTestLocationType::ALL_GRASS: return isValid && TerrainUtils::isGrass(terrain);
        case GameTestLocationType::ANYWHERE_VALID: return isValid;
        // Even out of bounds or in a hazard.
        case GameTestLocationType::ANYWHERE: return true;
    }
    return false;
}

// Picks a place in the area around the tees and pins, where the hole is played.
void RandomSingleShotTestTest::setNewLocation() {
    constexpr float margin = 60, above = 400;  // feet
    // At one hit in a hundred, 20000 tries would give about 200 hits on average, so running out of
    // tries practically means that the hole lacks such ground.
    constexpr int mostTries = 20000;           // a green covers only about a hundredth of the area
    const auto* courses = CourseManager::instance();
    // The hole must be loaded before a place is drawn, which is why neither the constructor nor
    // reading does it.
    if (!courses || !courses->CurrentHole) throw std::runtime_error("there is no hole to play on");
    const Hole& hole = *courses->CurrentHole;
    // The box starts inside out, so the first tee or pin sets both corners.
    Vec3 low{1e9f}, high{-1e9f};
    // The margin applies to all three axes. A single pin at x = 100 gives 40..160, and the top of
    // the box lies 60 feet above the highest tee or pin.
    for (const auto* places : {&hole.Tees, &hole.Pins})
        for (const auto& place : *places)
            low = glm::min(low, place->position() - margin), high = glm::max(high, place->position() + margin);
    for (int i = 0; i < mostTries; ++i) {
        // Looks down from well above the box: if the highest tee or pin is at y = 10, the box ends
        // at 70 and the search starts at 470.
        const Vec3 sky(luck().between(low.x, high.x), high.y + above, luck().between(low.z, high.z));
        float height = 0;
        // Points without ground below are skipped before the terrain is tested. Each failed try
        // draws a fresh x and z.
        if (!GolfPhysicsUtils::GetTerrainHeight(sky, height) ||
            !fits(locationType, sky, hole.HoleBoundaryManager.get()))
            continue;
        // Only now is the ground height put in. If no try succeeds, the earlier location is left
        // as it was.
        location = Vec3(sky.x, height, sky.z);
        return;
    }
    throw std::runtime_error("the hole has no ground that is " + std::string(enumText(locationType)));
}

void RandomSingleShotTestTest::handleInit() {
    GameTest::handleInit();
    // Zero means that no place was picked yet. A locked test thus draws once, on its first start,
    // and keeps that place from then on.
    if (!isLocked || location == Vec3(0)) setNewLocation();
}

std::string RandomSingleShotTestTest::ownText() const {
    return "(locationType=" + std::string(enumText(locationType)) + ")(isLocked=" + yesOrNo(isLocked) + ")";
}

// --- a hole in a number of strokes

FixedStrokePlayTest::FixedStrokePlayTest(CourseTestInfo info, std::shared_ptr<PlayUntil> until, int desiredStrokes)
    : StrokePlayTest(std::move(info), std::move(until)), desiredStrokes(desiredStrokes) {}

void FixedStrokePlayTest::describe(Fields<FixedStrokePlayTest>& f) {
    describeBase(f);
    f("desiredStrokes", &FixedStrokePlayTest::desiredStrokes);
}
std::string FixedStrokePlayTest::ownText() const {
    return "(desired strokes = " + std::to_string(desiredStrokes) + ")";
}

RandomStrokePlayTest::RandomStrokePlayTest(CourseTestInfo info, std::shared_ptr<PlayUntil> until, int minBelowPar,
                                           int maxOverPar, bool isLocked)
    : StrokePlayTest(std::move(info), std::move(until)),
      ILockableTest{isLocked},
      minBelowPar(minBelowPar),
      maxOverPar(maxOverPar) {
    // The base class already holds the course info by now, so the par needed for the range can be
    // read.
    setNewDesiredStrokes();
}

void RandomStrokePlayTest::describe(Fields<RandomStrokePlayTest>& f) {
    describeBase(f);
    f("isLocked", &RandomStrokePlayTest::isLocked);
    f("minBelowPar", &RandomStrokePlayTest::minBelowPar);
    f("maxOverPar", &RandomStrokePlayTest::maxOverPar);
}

// The upper bound is left out for whole numbers, hence the 1. For par 4 with 1 below and 2 over,
// the call is `between(3, 7)` and gives 3, 4, 5 or 6.
void RandomStrokePlayTest::setNewDesiredStrokes() { desiredStrokes = luck().between(minPar(), maxPar() + 1); }
void RandomStrokePlayTest::handleInit() {
    GameTest::handleInit();
    if (!isLocked) setNewDesiredStrokes();
}

std::string RandomStrokePlayTest::ownText() const {
    // Shows the range and not the number drawn from it, which `getDesiredStrokes` returns.
    return formatted("(par range = %d..%d(locked=%s))", minPar(), maxPar(), yesOrNo(isLocked));
}

// --- to a distance

FixedTieBreakerTest::FixedTieBreakerTest(CourseTestInfo info, std::shared_ptr<PlayUntil> until, float minDistance,
                                         float maxDistance)
    : TieBreakerTest(std::move(info), std::move(until)), minDistance(minDistance), maxDistance(maxDistance) {}

void FixedTieBreakerTest::describe(Fields<FixedTieBreakerTest>& f) {
    describeBase(f);
    f("minDistance", &FixedTieBreakerTest::minDistance);
    f("maxDistance", &FixedTieBreakerTest::maxDistance);
}
std::string FixedTieBreakerTest::ownText() const { return formatted("(range = %.2f..%.2f)", minDistance, maxDistance); }

RandomTieBreakerTest::RandomTieBreakerTest(CourseTestInfo info, std::shared_ptr<PlayUntil> until, Range toHole,
                                           Range fromHole, bool isLocked)
    : TieBreakerTest(std::move(info), std::move(until)),
      ILockableTest{isLocked},
      minToHoleDistance(toHole.min),
      maxToHoleDistance(toHole.max),
      minFromHoleDistance(fromHole.min),
      maxFromHoleDistance(fromHole.max) {
    setNewDistances();
}

void RandomTieBreakerTest::describe(Fields<RandomTieBreakerTest>& f) {
    describeBase(f);
    f("minToHoleDistance", &RandomTieBreakerTest::minToHoleDistance);
    f("maxToHoleDistance", &RandomTieBreakerTest::maxToHoleDistance);
    f("minFromHoleDistance", &RandomTieBreakerTest::minFromHoleDistance);
    f("maxFromHoleDistance", &RandomTieBreakerTest::maxFromHoleDistance);
    f("isLocked", &RandomTieBreakerTest::isLocked);
}

void RandomTieBreakerTest::setNewDistances() {
    // The two limits are drawn independently, so the first range should lie wholly below the
    // second. Ranges of 3..5 and 8..12 may give a minimum of 4.2 and a maximum of 9.7.
    drawn.min = luck().between(minToHoleDistance, maxToHoleDistance);
    drawn.max = luck().between(minFromHoleDistance, maxFromHoleDistance);
}
void RandomTieBreakerTest::handleInit() {
    GameTest::handleInit();
    if (!isLocked) setNewDistances();
}

std::string RandomTieBreakerTest::ownText() const {
    return formatted("(minDist=%.2f..%.2f,maxDist=%.2f..%.2f,isLocked=%s)", minToHoleDistance, maxToHoleDistance,
                     minFromHoleDistance, maxFromHoleDistance, yesOrNo(isLocked));
}

}
