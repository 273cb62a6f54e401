/*
 * Compares two ways to get a shot in a side wind: one simulated in that wind, the other flown in
 * still air and then passed to letWindBlow. The first gives the drift, and the second must be
 * aimed aside by about as much while its landing and resting places stay put.
 */
#include "features/matches/server/BlownBall.h"

#include <gtest/gtest.h>

#include "physics/Range.h"
#include "physics/simulation/ShotRecorder.h"

using namespace Game;

namespace {

ReplayShotData blownShot(Range& range, ClubType club, float speed, float angle) {
    ReplayShotData shot;
    shot.shotSetupData = range.setup(club);
    shot.shotSetupData->aimPosition = forward * 300.0f;
    shot.shotSetupData->wind.emplace();
    shot.shotSetupData->wind->setAngle(angle, forward);
    shot.shotSetupData->wind->setSpeed(speed);
    ShotRecorder recorder(0.1f);
    const auto flight = range.simulation(shot.shotSetupData);
    // The recorder has to be hooked before the flight advances, or the replay would lack what had
    // already happened.
    recorder.hookSim(*flight);
    flight->advance(1);
    shot.shotReplayData = recorder.replay;
    return shot;
}
Vec3 landingOf(const ReplayShotData& shot) { return shot.shotReplayData->getFirstCollision()->position; }

}

// Whoever aims aside by that much lands on the line: so much does the same wind carry a ball that is played in it.
TEST(BlownBall, IsAimedAsideByWhatTheWindDoes) {
    Range range;
    range.addGround("Fairway");
    for (const ClubType club : {ClubType::Driver, ClubType::ShortIron, ClubType::Wedge})
        for (const float speed : {4.0f, 15.0f}) {
            SCOPED_TRACE(int(club) * 100 + int(speed));
            const float blown = landingOf(blownShot(range, club, speed, 90)).x;
            ReplayShotData shot = blownShot(range, club, 0, 0);
            // Copied now, because letWindBlow changes the shot in place.
            const Vec3 landing = landingOf(shot), rest = shot.shotReplayData->lastSnapshot().position;
            letWindBlow(shot, {speed, 90}, forward);
            EXPECT_GT(blown, 1);
            EXPECT_NEAR(-shot.shotSetupData->aimPosition.x, blown, blown * 0.15f);
            EXPECT_LT(glm::distance(landingOf(shot), landing), 0.01f);
            EXPECT_EQ(glm::distance(shot.shotReplayData->lastSnapshot().position, rest), 0);
            const float halfway = shot.shotReplayData->getFirstCollision()->time / 2;
            // With a drift of 20 feet, the ball must be more than 2 feet to the other side at half
            // time, so its path really bends.
            EXPECT_LT(shot.shotReplayData->getPositionAtTime(halfway).x, -blown / 10) << "it comes back from there";
            EXPECT_EQ(shot.shotSetupData->wind->speed, speed);
        }
}
