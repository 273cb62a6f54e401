/*
 * Builds a wind from an angle and a speed, hands it to a WindManager and reads back the shared
 * scenery values that follow from it.
 */
#include <gtest/gtest.h>

#include "engine/picture/Scenery.h"
#include "physics/ground/Wind.h"

using namespace Game;

TEST(Wind, TurnsToTheRightOfNorthAndMovesTheCourse) {
    World world;
    World::Scope scope(world);
    auto& manager = Node::create("wind").add<WindManager>();
    auto& shared = world.part<Scenery>().shared;
    Wind wind;
    // The reference direction has a height of 0.7, which must drop out: the result is level and of
    // length 1.
    wind.setAngle(90, {0, 0.7f, 2});
    EXPECT_NEAR(glm::distance(wind.dir, right), 0, 1e-6f);
    wind.setSpeed(10);
    manager.setWind(wind);
    EXPECT_NEAR(glm::distance(shared.get<Vec4>("_GlobalWindDir"), Vec4(1, 0, 0, 0)), 0, 1e-6f);
    EXPECT_NEAR(shared.get<float>("_GlobalWindStrength"), 0.5548f, 1e-4f);
    EXPECT_NEAR(shared.get<float>("_GlobalRandomWindIntensity"), 0.5743f, 1e-4f);
    EXPECT_NEAR(shared.get<float>("_GlobalWindFreqMult"), 0.85f, 1e-4f);
    EXPECT_NEAR(shared.get<float>("_GlobalRandomWindFreqMult"), 0.8733f, 1e-4f);
    // Negative intensity ends at a strength of 0.
    manager.setWindIntensity(-3);
    EXPECT_EQ(shared.get<float>("_GlobalWindStrength", 7), 0);
    // Straight up has no level part, so the last direction stays.
    manager.setWindDirection(up);
    EXPECT_EQ(shared.get<Vec4>("_GlobalWindDir"), Vec4(1, 0, 0, 0));
}
