/*
 * Builds a replay by hand, three snapshots on a straight line over the cup, and checks what the
 * path summary works out from it.
 */
#include "physics/finders/SinkShotFinder.h"

#include <gtest/gtest.h>

#include "../course/PracticeGreen.h"
#include "physics/simulation/ShotRecorder.h"

namespace Game {

TEST(BallSimPathInfo, SumsUpAPathPastTheHole) {
    PracticeGreen green;
    green.putBall(0, -10);
    const Vec3 start = green.golfer->ball->position();
    auto sim = std::make_shared<BallSimulation>("test", start, BallSimConfig::createDefault(), Vec3(0, start.y, 0),
                                                green.golfer->shotSetupData);
    EXPECT_FALSE(BallSimPathInfo(sim).hadEnoughPower()) << "nothing was recorded";
    sim->internalRecorder = std::make_shared<ShotRecorder>(0.1f);
    sim->internalRecorder->replay = std::make_shared<ShotReplayDataModel>();
    auto record = [&](float x, float z, float speed) {
        auto snapshot = std::make_shared<SnapshotData>();
        snapshot->position = Vec3(x, start.y, z);
        snapshot->velocity = Vec3(0, 0, speed);
        // Starting at z = -10, this gives the times 0, 8 and 14, which must rise along the path.
        snapshot->time = z + 10;
        sim->internalRecorder->replay->snapshotAdd(snapshot);
    };
    record(0, -10, 9);
    record(0, -2, 5);
    record(0, 4, 0);
    BallSimPathInfo path(sim);
    // 8 from the first snapshot to the second and 6 to the third.
    EXPECT_FLOAT_EQ(path.totalPathLength, 14);
    ASSERT_TRUE(path.hadEnoughPower());
    // No snapshot lies at the hole: the point is found on the stretch between z = -2 and z = 4,
    // which leaves 4 to roll.
    EXPECT_LT(glm::distance(*path.angleAdjustPoint, Vec3(0, start.y, 0)), 1e-3f);
    EXPECT_NEAR(path.pathLengthAfterAngleAdjustPoint(), 4, 1e-3f);
    EXPECT_TRUE(path.wasOverCup);
    // The speed of the snapshot before the cup. Interpolated, it would be about 3.3.
    EXPECT_EQ(path.velocityOverCup, 5);
    EXPECT_NEAR(path.furthestPointFromStart.z, 4, 1e-4f);
}

}
