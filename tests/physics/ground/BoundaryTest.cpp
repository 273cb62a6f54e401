#include <gtest/gtest.h>

#include "engine/world/World.h"
#include "physics/ground/BoundaryManager.h"

namespace Game {

namespace {

std::vector<Vec2> square(float x, float y, float size) {
    return {{x, y}, {x + size, y}, {x + size, y + size}, {x, y + size}};
}

// A course of 1000 x 1000 feet around the origin, with a lake of 100 x 100.
struct SquareCourse {
    World world;
    World::Scope scope{world};
    Node& node = Node::create("Hole");
    BoundaryManager& manager = node.add<BoundaryManager>();

    Boundary& outline(std::vector<Vec2> points) {
        Boundary& made = node.add<Boundary>(std::move(points));
        made.ResetBoundingBox();
        return made;
    }
    SquareCourse() {
        manager.OuterBoundary = outline(square(-500, -500, 1000));
        manager.Hazards = {outline(square(100, 100, 100))};
    }
};

}

TEST(Boundary, KnowsWhatLiesInside) {
    Boundary box(square(0, 0, 10));
    EXPECT_FALSE(box.IsPointInPolygon({5, 5})) << "its box has not been computed";
    box.ResetBoundingBox();
    EXPECT_TRUE(box.IsPointInPolygon({5, 5}));
    EXPECT_TRUE(box.IsPointInPolygon({0, 0})) << "left and lower edges belong to it";
    EXPECT_FALSE(box.IsPointInPolygon({10, 5})) << "right and upper ones do not";
    EXPECT_FALSE(box.IsPointInPolygon({5, 10}));
    EXPECT_FALSE(Boundary().IsPointInPolygon({0, 0}));
}

TEST(Boundary, FindsCrossingsInTheOrderOfItsEdges) {
    Boundary box(square(0, 0, 10));
    // From below right through both the lower and the upper edge: the lower one comes first in the list.
    EXPECT_EQ(box.GetIntersectionPoint({5, 20}, {5, -10}), Vec2(5, 0));
    EXPECT_EQ(box.GetIntersectionPoint({20, 20}, {30, 20}), Vec2(0, 0)) << "no crossing";
    EXPECT_FALSE(Boundary::GetSegmentsIntersectionPoint({0, 0}, {10, 0}, {5, 0}, {15, 0}))
        << "parallel ones never cross";
    EXPECT_EQ(box.GetIntersectionPt({0, 5}, {30, 5}), Vec2(10, 5)) << "the crossing at the start does not count";
    EXPECT_EQ(box.GetNearestBoundaryPoint({12, 4}), Vec2(10, 4));
    EXPECT_EQ(box.GetNearestBoundaryPoint({-3, -4}), Vec2(0, 0));
}

TEST(Boundary, CenterlineRunsUpThroughTheMiddleOfChords) {
    Boundary kite({{0, 0}, {10, 50}, {0, 100}, {-10, 50}});
    EXPECT_EQ(kite.GetCenterline(), std::vector<Vec2>({{0, 50}})) << "the tips have no chord";
}

TEST(BoundaryManager, RelocatesOutOfHazards) {
    SquareCourse course;
    const BoundaryManager& manager = course.manager;
    EXPECT_EQ(manager.CheckPointInHazard(Vec3(150, 7, 150)), 0);
    EXPECT_FALSE(manager.isPointInHazard(Vec3(50, 0, 150)));
    EXPECT_TRUE(manager.IsOutOfBound({600, 0, 0}));

    // A ball from the left ends in the lake: 5 feet in front of the shore.
    EXPECT_EQ(manager.GetValidBallRelocatePoint({0, 30, 150}, {150, 0, 150}, *manager.Hazards[0]), Vec2(95, 150));
    // The crossing point lies in a second lake right in front: out of that one as well.
    course.manager.Hazards.push_back(course.outline(square(60, 100, 39)));
    EXPECT_NEAR(manager.GetValidBallRelocatePoint({0, 30, 120}, {150, 0, 120}, *manager.Hazards[0]).x, 55, 1e-4);
    // Started in a hazard: nowhere better than the start.
    EXPECT_EQ(manager.GetValidBallRelocatePoint({150, 0, 150}, {160, 0, 160}, *manager.Hazards[0]), Vec2(150, 150));
}

TEST(BoundaryManager, NothingIsMovedToTheOriginWhenNothingIsCrossed) {
    SquareCourse course;
    EXPECT_EQ(course.manager.GetOuterBoundaryRelocatePoint({300, 0, 200}, {10, 0, 10}, 1), Vec2(300, 200));
    EXPECT_EQ(course.manager.GetOuterBoundaryRelocatePoint({600, 0, 20}, {300, 0, 20}, 1), Vec2(499, 20));
    EXPECT_EQ(course.manager.GetValidBallRelocatePoint({300, 0, 200}, {310, 0, 200}, *course.manager.Hazards[0]),
              Vec2(300, 200));
}

TEST(BoundaryManager, ComputesTheCentreWhenTheHoleStarts) {
    SquareCourse course;
    course.manager.OuterBoundary = course.outline(square(0, 100, 100));
    EXPECT_EQ(course.manager.GetOuterBoundaryCenter(), Vec2(0, 0));
    course.world.frame();
    EXPECT_EQ(course.manager.GetOuterBoundaryCenter(), Vec2(50, 150));
}

}
