/*
 * Checks the quadtree against a plain list of the same points, then asks a relocator where to put
 * a ball on a small course with two trees, a square hazard and a hill. The plain list is the
 * reference: both overloads must agree for each query.
 */
#include "physics/ball/repertoire/BallRelocator.h"

#include <gtest/gtest.h>

#include "physics/Range.h"

using namespace Game;

TEST(Quadtree, FindsWhatAPlainListFinds) {
    Random random(5);
    Quadtree tree({-50, -50, 100, 100}, 4);
    std::vector<Vec2> points;
    for (int i = 0; i < 400; ++i) {
        // Every tenth point, 40 of the 400, falls on the same spot, which no subdivision can
        // separate.
        points.push_back(i % 10 ? Vec2(random.between(-50.0f, 50.0f), random.between(-50.0f, 50.0f))
                                : Vec2(7, 7));  // many in one place
        tree.Insert(points.back());
    }
    EXPECT_EQ(tree.Count, 400);
    EXPECT_EQ(tree.GetAllObjects().size(), 400u);
    for (int i = 0; i < 200; ++i) {
        // Queries reach 10 beyond the tree's bounds, so the search must also work from outside.
        Vec2 at(random.between(-60.0f, 60.0f), random.between(-60.0f, 60.0f));
        EXPECT_EQ(BallRelocator::FindNearestPoint(at, tree), BallRelocator::FindNearestPoint(at, points));
        // Sizes alone are compared, so the order in which the points are found doesn't matter.
        EXPECT_EQ(BallRelocator::FindPointsInRange(at, 9, tree).size(),
                  BallRelocator::FindPointsInRange(at, 9, points).size());
    }
    EXPECT_FALSE(Quadtree({0, 0, 1, 1}, 4).NearestNeighbor({0, 0}));
}

TEST(BallRelocator, MovesABallOffTreesHazardsAndSlopes) {
    Range range;
    range.addGround("Fairway", 200);
    auto outline = [](std::vector<Vec2> points) {
        auto& boundary = Node::create("outline").add<Boundary>(std::move(points));
        boundary.ResetBoundingBox();
        return Ref<Boundary>(boundary);
    };
    auto& boundaries = Node::create("boundaries").add<BoundaryManager>();
    boundaries.OuterBoundary = outline({{-100, -100}, {100, -100}, {100, 100}, {-100, 100}});
    boundaries.Hazards = {outline({{20, 20}, {50, 20}, {50, 50}, {20, 50}})};
    int trees = layerNamed("Trunk Physics");
    for (auto& place : {Vec3(0), Vec3(10, 0, 3)}) {
        Node& tree = Node::create("tree");
        tree.setPosition(place);
        tree.layer = trees;
    }
    range.scene.add("hill", CollisionMesh::box({-60, 0, 0}, {30, 10, 30}), "Fairway", layerNamed("Playable Area"));
    BallRelocator relocator(range.world, &boundaries, maskOf(trees), layerMask({"Playable Area"}));
    ASSERT_FALSE(relocator.RelocationPoints.empty());

    Vec3 launch(0, 0, -80);
    auto moved = relocator.QueryRelocationPoint({2, 0, 1}, launch);
    ASSERT_TRUE(moved);
    for (auto& tree : {Vec3(0), Vec3(10, 0, 3)}) EXPECT_GE(glm::distance(*moved, tree), 8);
    EXPECT_LT(glm::length(*moved), 25);
    // One unit inside the edge of the hazard, which starts at x = 20.
    moved = relocator.QueryRelocationPoint({21, 0, 35}, launch);
    ASSERT_TRUE(moved);
    EXPECT_EQ(boundaries.CheckPointInHazard(*moved), -1);
    EXPECT_EQ(relocator.QueryRelocationPoint({-30, 0, -50}, launch), Vec3(-30, 0, -50));  // fine as it is
    // The hill is 30 deep around z = 0, so it ends at z = -15 and the ball lies 2 from it; three
    // more towards the launch gives -20.
    moved = relocator.QueryRelocationPoint({-60, 0, -17},
                                           {-60, 0, -90});  // too near the hill: 3 ft back towards the launch
    ASSERT_TRUE(moved);
    EXPECT_EQ(moved->z, -20);
}
