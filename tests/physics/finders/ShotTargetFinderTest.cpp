/*
 * Checks which point a shot aims at when the pin is too far away: the place on the way along the
 * locators where the reach runs out, moved out of the water if asked. The first test needs no
 * borders, the second sets up a lake for the current hole.
 */
#include "physics/finders/ShotTargetFinder.h"

#include <gtest/gtest.h>

#include "engine/world/World.h"
#include "physics/ground/BoundaryManager.h"

namespace Game {

namespace {

// Tee, pin and locators lie on one line, so a reach is also the z of the expected point: 700 falls
// between the locators at 500 and 800.
constexpr Vec3 tee{0, 0, 0}, pin{0, 0, 1200};
const std::vector<Vec3> route{{0, 0, 1100}, {0, 0, 800}, {0, 0, 500}};  // nearest to the pin first

Vec3 farthest(const std::vector<Vec3>& locators, float reach, bool isDry = false,
              const std::vector<int>& curves = {0}) {
    return ShotTargetFinder::FindFarthestPointUsingLocators(tee, pin, locators, curves, reach, isDry);
}

}

TEST(ShotTargetFinder, AimsWhereTheRouteGetsOutOfReach) {
    World world;
    World::Scope scope(world);
    EXPECT_EQ(farthest(route, 700), Vec3(0, 0, 700)) << "between two locators";
    EXPECT_EQ(farthest(route, 1150), Vec3(0, 0, 1150)) << "between the last one and the pin";
    EXPECT_EQ(farthest(route, 300), Vec3(0, 0, 300)) << "short of all";
    EXPECT_EQ(farthest(route, 5000), route[0]) << "all within reach";
    // The 1 in the list stands for route[1] at 800. Without it the aim would go on to 900.
    EXPECT_EQ(farthest(route, 900, false, {0, 1}), route[1]) << "a curve starts there";
    EXPECT_EQ(farthest({}, 700), Vec3(0, 0, 700)) << "without locators straight to the pin";
    EXPECT_EQ(farthest({}, 5000), pin);
}

TEST(ShotTargetFinder, StaysOutOfHazards) {
    World world;
    World::Scope scope(world);
    Node& node = Node::create("borders");
    auto& borders = node.add<BoundaryManager>();
    auto& lake = node.add<Boundary>(std::vector<Vec2>{{-50, 600}, {50, 600}, {50, 750}, {-50, 750}});
    // Without its box the outline finds no point inside, and the lake would have no effect.
    lake.ResetBoundingBox();
    borders.Hazards = {lake};
    world.part<CurrentHole>().boundaryManager = borders;
    EXPECT_EQ(farthest(route, 700, true), Vec3(0, 0, 599)) << "a foot in front of the shore, towards the locator";
    EXPECT_EQ(farthest(route, 700, false), Vec3(0, 0, 700));
    EXPECT_EQ(ShotTargetFinder::getSafePoint({0, 0, 700}, {10, 0, 650}), Vec3(10, 0, 650))
        << "no shore between: the locator, not the origin";
}

}
