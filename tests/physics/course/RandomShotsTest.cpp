/*
 * Plays pseudo-random full shots on loaded courses and checks where each one stops against the
 * scene's colliders, the hazard outlines and the landing worked out from its replay. One function
 * does this for a single hole: it loads the hole, places and aims the ball, simulates the shot at
 * once and compares the results. The first test decides how many shots to play and on which holes.
 * The second leaves random play aside and steps two fixed contacts once, to see that a bounce adds
 * no speed.
 */
#include <gtest/gtest.h>

#include "../../Switches.h"
#include "AllHoles.h"
#include "HeadlessRound.h"
#include "engine/log/Log.h"
#include "features/matches/server/ShotLanding.h"
#include "features/replay/ReplayShotData.h"
#include "physics/ground/GolfGameLayers.h"
#include "physics/ground/GolfPhysicsUtils.h"
#include "physics/ground/TerrainUtils.h"

namespace Game {

// Gives a level direction, so that multiplying it by a distance moves a point sideways without
// changing its height.
static Vec3 turnedForward(float angle) { return rotation(angle, engine::up) * engine::forward; }

// Full shots from anywhere on the hole into any direction: each must come to rest on something.
static void expectGroundUnder(const std::string& course, int number, int shots) {
    Links links;
    // A failed ASSERT leaves only this function: the remaining shots of this hole are dropped, but
    // the caller's loop goes on to the next hole.
    ASSERT_TRUE(links.load(course, number));
    links.hole().PlaceFlagAtPin(0, &Node::create("flag"));
    const BoundaryManager& borders = *links.hole().HoleBoundaryManager;
    const auto& outer = *borders.OuterBoundary;
    const auto tuning = GolfGameSettings::currentTuning();
    SampleGolfer& golfer = *links.golfer;
    // Seeded with the hole number, so the same hole gets the same series of draws in each run.
    // Adding or removing a draw below changes all the shots after it.
    Random luck{std::uint64_t(number)};
    LogCapture quiet;
    const HoleInPlay place("build/content", course, number, 0, 0);
    int waters = 0, holed = 0;
    for (int i = 0; i < shots; ++i) {
        Vec2 from;
        // The box around the outline also covers ground outside it, so points are drawn again
        // until one lies within the outline and in no hazard. CheckPointInHazard gives an index,
        // negative when there is none.
        do from = {luck.between(outer.minX, outer.maxX), luck.between(outer.minY, outer.maxY)};
        while (!outer.IsPointInPolygon(from) || borders.CheckPointInHazard(from) >= 0);
        // The y of the flat outline is the z of the world. The ground is looked for from a height
        // of 200.
        golfer.ball->placeBallAtPosition(computePositionOnGround({from.x, 200, from.y}));
        const Vec3 cup = links.hole().Pins[0]->position();
        const bool isAtCup = i % 4 == 0;  // from close by, where it may drop, lip out or stop at the rim
        if (isAtCup)
            golfer.ball->placeBallAtPosition(cup +
                                             turnedForward(luck.between(0.0f, 360.0f)) * luck.between(1.0f, 15.0f));
        const Vec3 start = golfer.ball->position();
        // The shots near the cup, numbers 0, 4, 8 and so on, aim straight at it. The others aim 2
        // to 900 away in a direction of their own.
        golfer.setUp(isAtCup ? cup : start + turnedForward(luck.between(0.0f, 360.0f)) * luck.between(2.0f, 900.0f));
        golfer.shotSetupData->playerParameters.power = luck.between(0.1f, 1.1f);
        golfer.shotSetupData->wind->setAngle(luck.between(0.0f, 360.0f), links.hole().GetNorth());
        golfer.shotSetupData->wind->setSpeed(luck.between(0.0f, 20.0f));
        BallSimConfig config = golfer.ball->setupBallSimConfig(*golfer.shotSetupData, SimType::SimRecord);
        // The report further down is made from internalRecorder's replay, so the shot has to be
        // recorded.
        config.recordInternally = true;
        auto shot = SimulationManager::instance()->simulateImmediately("random", config, golfer.shotSetupData, start,
                                                                       links.hole().Pins[0]->position());
        const Vec3 end = shot->position();
        const std::string where = course + " " + std::to_string(number) + ", shot " + std::to_string(i) + " from " +
                                  GolfPhysicsUtils::vec3Str(start) + " to " + GolfPhysicsUtils::vec3Str(end) + ", " +
                                  std::string(enumText(shot->stopReason));
        EXPECT_TRUE(shot->isSettled()) << where;
        EXPECT_NE(shot->stopReason, BallSimStop::FellThroughWorld) << where;
        shot->complete();
        ReplayShotData report;
        report.shotSetupData = golfer.shotSetupData;
        report.shotReplayData = shot->internalRecorder->replay;
        // Written to JSON and read back, so that the landing is judged by what survives the
        // transfer and not by the objects in memory.
        const auto sent = readJson<ReplayShotData>(writeJson(report));
        ASSERT_TRUE(sent.isWhole()) << where << ": the server takes it";
        const ShotLanding landing(*sent.shotReplayData, place);
        EXPECT_EQ(landing.isHoled, shot->isSunk()) << where;
        EXPECT_EQ(landing.isLost, sent.shotReplayData->results.isNonPlayable()) << where;
        EXPECT_LT(glm::distance(landing.from, start), 0.1f) << where;
        holed += landing.isHoled;
        // A holed ball has no resting place on the ground, so the checks of height, terrain and
        // hazards below do not apply to it.
        if (shot->isSunk()) continue;
        EXPECT_GT(end.y, -1) << where;
        ColliderHit hit;
        const auto& scene = links.world.part<PhysicsScene>();
        // The ray starts above the ball's resting point, so that it still meets a surface level
        // with that point. ASSERT is needed because the lines below use the collider and its
        // material.
        ASSERT_TRUE(scene.rayCast(end + engine::up, -engine::up, 30, GolfGameLayers::ballPlacement(), hit)) << where;
        ASSERT_TRUE(hit.collider->material) << where;
        EXPECT_TRUE(enumValue<TerrainType>(hit.collider->material->name)) << where;
        const TerrainType below = GolfPhysicsUtils::GetTerrainBelowPosition(end);
        const auto green = place.greenAt(end);
        // At the edge the two ways of finding the green may differ, so they are compared only
        // where the answer is clear.
        if (green != HoleInPlay::Green::AtEdge)
            EXPECT_EQ(green == HoleInPlay::Green::On, TerrainUtils::isGreen(below)) << where;
        const bool isWet = hit.collider->material->name == "Water";
        waters += isWet;
        // Only the water is a hazard, and all of it: what the rules say must be what the player sees.
        constexpr float asNarrowAsTheOutline = 0.4f;  // feet
        // Outline and water may disagree only close to the shore. A ball on water for which no
        // hazard is found passes if the nearest outline is 0.3 away, and fails at 0.5. Balls out
        // of bounds are left out.
        if ((borders.CheckPointInHazard(end) >= 0) != isWet && !borders.IsOutOfBound(end)) {
            const int nearest = borders.NearestHazard(end);
            ASSERT_GE(nearest, 0) << where;
            EXPECT_LT(glm::distance(borders.Hazards[std::size_t(nearest)]->GetNearestBoundaryPoint({end.x, end.z}),
                                    Vec2(end.x, end.z)),
                      asNarrowAsTheOutline)
                << where << (isWet ? ": wet, but playable" : ": dry, but lost");
        }
        EXPECT_LT(std::abs(hit.point.y - end.y), 1.5f) << where << ": neither above nor below the ground";
    }
    std::printf("%s %d: %d shots, %d in the water, %d in the cup\n", course.c_str(), number, shots, waters, holed);
}

// RANDOM_SHOTS=2000 plays so many on each hole. That takes a minute: do it after changes to courses.
TEST(RandomShots, ComeToRestOnTheGround) {
    int shots = 0;
    switches::randomShots.read(shots);
    // Without a number from the switch, a short run of 40 shots on one hole has to do.
    if (shots == 0) return expectGroundUnder("whisper", 4, 40);
    for (const CourseHole& hole : allHoles) expectGroundUnder(hole.course, hole.number, shots);
}

// Where level ground goes over into a bank, the ball meets it again while it seems to leave it already.
TEST(BankShots, LeaveABankNoFasterThanTheyCame) {
    struct Contact {
        const char* course;
        int hole;
        Vec3 from, velocity, spin;
    };
    const Contact contacts[] = {
        {"whisper", 4, {-1.0342f, 8.48312f, 413.204f}, {-26.71f, -39.911f, 47.154f}, {-1914.5f, 0, -1259.8f}},
        {"heron", 7, {43.31f, 11.0067f, 88.4368f}, {-7.329f, -12.234f, -26.424f}, {1047, -1.8f, -292.3f}}};
    constexpr float byFalling = 0.7f;  // feet a second, in one step
    for (const Contact& contact : contacts) {
        Links links;
        ASSERT_TRUE(links.load(contact.course, contact.hole));
        auto setup = std::make_shared<ShotSetupDataModel>(*links.golfer->shotSetupData);
        setup->shot = std::make_shared<ShotImpulseSpin>(contact.velocity, contact.spin);
        BallSimConfig config = links.golfer->ball->setupBallSimConfig(*setup, SimType::SimRecord);
        config.speed = SimSpeed::Blocking;
        BallSimulation shot("bank", contact.from, config, links.hole().Pins[0]->position(), setup);
        float before = glm::length(contact.velocity), most = 0;
        Object owner;
        // Compares each tick with the one before, so a jump in speed shows even if the ball slows
        // down again later. The first contact comes in at about 67.3, so 68.1 after the first tick
        // would be a gain of 0.8 and fail. Slowing down leaves most at 0.
        shot.onTick.subscribe(&owner, [&](BallSimulation& shot) {
            const float speed = glm::length(shot.velocity());
            most = std::max(most, speed - before);
            before = speed;
        });
        shot.advance(1);
        // Without a bounce the speed check below would pass and prove nothing.
        EXPECT_GT(shot.curState.bounceCount, 0) << contact.course;
        EXPECT_LT(most, byFalling) << contact.course;
    }
}

}
