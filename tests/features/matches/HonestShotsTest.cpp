/*
 * Holds the server's reading of a flight against the results that the client recorded with it.
 * Recorded rounds are followed shot by shot, so that each start can be checked against the
 * previous end, while loose shots are looked at singly. Two further tests cover places where the
 * sides could easily disagree: points on the boundary lines, and a ball that touches the ground at
 * time zero.
 */
#include <gtest/gtest.h>

#include "../../Switches.h"
#include "../../physics/course/AllHoles.h"
#include "../../physics/course/Links.h"
#include "features/matches/server/ShotLanding.h"
#include "server/RecordedGolf.h"

// What computer golfers have played, with their clubs and mistakes, to all pins: the server sees in each flight what
// its client says of it, and changes nothing. RECORDED_SHOTS=all ./test HonestShots looks at every shot.
using namespace Game;

namespace {

void expectAsSaid(const ReplayShotData& record, const HoleInPlay& hole) {
    ASSERT_TRUE(record.isWhole());
    const ShotResultsDataModel& said = record.shotReplayData->results;
    const ShotLanding landing(*record.shotReplayData, hole);
    EXPECT_EQ(landing.isHoled, said.isBallInCup);
    EXPECT_EQ(landing.isLost, said.isNonPlayable());
    // A ball that can't be played may differ by up to 8 feet, one in play by only a tenth of a
    // foot.
    EXPECT_NEAR(landing.feet, said.distanceToHole, said.isNonPlayable() ? 8 : 0.1f);
    StrokePlayUserShotTakenAction sent;
    // The action holds the same replay as the record, so anything that correct() rewrote in it
    // would show up in the JSON compared below.
    sent.shotReplayData = record.shotReplayData;
    const std::string before = writeJson(*record.shotReplayData);
    landing.correct(sent);
    EXPECT_EQ(writeJson(*record.shotReplayData), before);
    EXPECT_EQ(sent.ballInHole, said.isBallInCup);
}

}

TEST(HonestShots, AreWhatTheirClientsSay) {
    const int step = switches::recordedShots ? 1 : 9;
    int count = 0;
    for (const CourseHole& each : allHoles) {
        const RecordedGolf golf("build/content", each.course, each.number);
        auto holeOf = [&](int tee, int pin) { return HoleInPlay("build/content", each.course, each.number, tee, pin); };
        for (auto& round : golf.rounds()) {
            // One counter runs through rounds and loose shots alike. With a step of 9, the 9th,
            // 18th and so on are looked at; with 1, the remainder is always zero and none is left
            // out.
            if (++count % step) continue;
            const HoleInPlay hole = holeOf(round.tee, round.pin);
            Vec3 lies = hole.tee;
            int number = 0;
            for (auto& shot : golf.shotsOf(round)) {
                SCOPED_TRACE(each.path() + ", round " + std::to_string(round.number) + "." + std::to_string(number++));
                expectAsSaid(shot, hole);
                const ShotLanding landing(*shot.shotReplayData, hole);
                EXPECT_LT(glm::distance(landing.from, lies), 0.2f);
                // After a lost ball the next shot is played from the same place again, otherwise
                // from where the ball came to rest.
                lies = landing.isLost ? landing.from : landing.rest;
            }
        }
        for (auto& shot : golf.shots()) {
            if (++count % step) continue;
            SCOPED_TRACE(each.path() + ", shot " + std::to_string(shot.number));
            expectAsSaid(golf.recordOf(shot), holeOf(0, shot.pin));
        }
    }
    // Counts the skipped ones too, so it shows that the recordings were found, not how many were
    // examined.
    EXPECT_GT(count, 500);
}

// Both know the same edges, to the last digit.
TEST(HonestShots, AtTheVeryEdgeAreLostForBothOrNeither) {
    Links links;
    ASSERT_TRUE(links.load("heron", 7));
    const BoundaryManager& borders = *links.hole().HoleBoundaryManager;
    const HoleInPlay hole("build/content", "heron", 7, 0, 0);
    std::vector<Vec3> rests{{200.09772f, 7.4196568f, 77.71103f}};  // half a thousandth of an inch from the edge
    // A copy, so that adding the outer boundary leaves the manager's own hazards as they are.
    std::vector<Ref<Boundary>> outlines = borders.Hazards;
    outlines.push_back(borders.OuterBoundary);
    for (auto& outline : outlines) {
        const auto& points = outline->VertexData;
        for (std::size_t i = 0; i < points.size(); ++i) {
            // The remainder closes the outline: of four points, the last is paired with the first.
            // The middle of an edge lies on the line but for rounding, which is where two slightly
            // different calculations would part.
            const Vec2 middle = (points[i] + points[(i + 1) % points.size()]) * 0.5f;
            rests.emplace_back(middle.x, 0, middle.y);
        }
    }
    for (const Vec3& rest : rests)
        EXPECT_EQ(hole.isOutOfPlay(rest), borders.IsOutOfBound(rest) || borders.isPointInHazard(rest))
            << rest.x << ", " << rest.z;
}

// A long club on a steep fairway: the ball meets the ground within the simulation's first step.
TEST(HonestShots, IntoRisingGroundAreTaken) {
    Links links;
    ASSERT_TRUE(links.load("whisper", 1));
    ReplayShotData report;
    report.shotSetupData = std::make_shared<ShotSetupDataModel>();
    report.shotSetupData->shot =
        std::make_shared<ShotImpulseSpin>(Vec3(232.384f, 39.891f, 53.133f), Vec3(-1504.513f, 0, 6580.193f));
    BallSimConfig config = links.golfer->ball->setupBallSimConfig(*report.shotSetupData, SimType::SimRecord);
    // The replay is read from the internal recorder below, which this switches on.
    config.recordInternally = true;
    const auto shot = SimulationManager::instance()->simulateImmediately(
        "rising", config, report.shotSetupData, {11.534546f, 16.898497f, 988.3154f}, links.hole().Pins[0]->position());
    shot->complete();
    report.shotReplayData = shot->internalRecorder->replay;
    // Makes sure that the case is the intended one: a first collision at time zero must not make
    // the report count as incomplete.
    ASSERT_EQ(report.shotReplayData->getFirstCollision()->time, 0);
    EXPECT_TRUE(report.isWhole());
}
