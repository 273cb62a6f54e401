/*
 * Checks that a ball's last known ground is still reported after its collider has been removed,
 * while a new ray then finds none.
 */
#include "presentation/ball/BallGroundRaytracer.h"

#include <gtest/gtest.h>

#include "physics/Range.h"

namespace Game {

// Another hole may come while a ball still rolls over this one.
TEST(BallGroundRaytracer, KnowsTheGroundThatHasGone) {
    Range range;
    Collider& ground =
        range.scene.add("ground", CollisionMesh::box({0, -1, 0}, {50, 2, 50}), "Bunker", layerNamed("Playable Area"));
    Node& ball = Node::create("ball");
    ball.setPosition({0, 0.1f, 0});
    auto& below = ball.add<BallGroundRaytracer>();
    ASSERT_TRUE(below.getNewRaytrace(1).hasGroundInfo);
    range.scene.remove(ground);
    // Bunker can only come from the ray cast before, as the collider is already gone.
    EXPECT_EQ(below.getRaytraceWithinDistance(1, 1).terrain, TerrainType::Bunker);
    EXPECT_FALSE(below.getNewRaytrace(1).hasGroundInfo);
}

}
