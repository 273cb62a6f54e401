/*
 * Sets up virtual cameras and checks where the real camera on the output node ends up. In each
 * frame the brain on that node takes the enabled virtual camera with the highest priority and
 * leads the output over to its place and field. A change to a virtual camera or the ball therefore
 * shows after the next frame, and the tests call run or world.frame() before they look.
 */
#include "engine/picture/VirtualCamera.h"

#include <gtest/gtest.h>

#include "engine/picture/Camera.h"
#include "engine/world/World.h"

using namespace engine;

struct VirtualCameraTest : testing::Test {
    World world{{.clock = std::make_shared<ManualClock>()}};
    World::Scope scope{world};
    Node& output = Node::create("output");
    Camera& camera = output.add<Camera>();
    CameraBrain& brain = output.add<CameraBrain>();
    Node& ball = Node::create("ball");

    VirtualCamera& make(const Vec3& position, int priority, float field = 60) {
        Node& node = Node::create("virtual");
        node.setLocalPosition(position);
        auto& made = node.add<VirtualCamera>();
        made.priority = priority, made.field = field;
        return made;
    }
    void run(float seconds) {
        // Adding a half rounds to the nearest frame, so 0.02 seconds, or 1.2 frames, is one frame.
        for (int i = 0; i < int(seconds * 60 + 0.5f); ++i) world.frame();
    }
    float distanceToBall() const { return glm::distance(output.position(), ball.position()); }
};

TEST_F(VirtualCameraTest, TheMostImportantOneTakesOver) {
    auto& near = make({0, 0, -10}, 5, 40);
    run(0.1f);
    EXPECT_EQ(output.position(), Vec3(0, 0, -10));  // the first one is there at once
    auto& high = make({0, 20, -10}, 10, 60);
    run(1);
    // The change takes two seconds. Half way, y is between 0 and 20 and the field between 40 and
    // 60, and both cameras are live.
    EXPECT_TRUE(brain.isLive(near) && brain.isLive(high) && brain.activeBlend());
    EXPECT_NEAR(output.position().y, 10, 0.2f);
    EXPECT_NEAR(camera.field, 50, 0.2f);
    run(1.1f);
    EXPECT_EQ(output.position().y, 20);
    EXPECT_FALSE(brain.activeBlend() || brain.isLive(near));

    // The way back to the lower camera has begun but is not finished when the next one appears.
    high.setEnabled(false), run(0.5f);
    float half = output.position().y;
    // One frame later the output has hardly moved. Starting from either virtual camera's own place
    // would make it jump.
    make({0, 40, -10}, 20), run(0.02f);  // in the middle of a blend: goes on from where it is
    EXPECT_NEAR(output.position().y, half, 0.5f);
    brain.blendStyle = CameraBrain::Style::cut;
    make({0, 60, -10}, 30), run(0.02f);
    EXPECT_EQ(output.position().y, 60);
}

TEST_F(VirtualCameraTest, ABowLeadsAroundTheTarget) {
    auto& front = make({0, 2, -10}, 5);
    auto& back = make({0, 2, 10}, 10);
    back.setEnabled(false);
    front.lookAt = back.lookAt = &ball;
    // Neither has a part that aims, so both are turned by hand towards the ball at the origin.
    front.node().setRotation(lookRotation({0, -2, 10})), back.node().setRotation(lookRotation({0, -2, -10}));
    // The camera that is being approached decides the way. A straight line would pass through (0,
    // 2, 0), just 2 from the ball, while the bow keeps the full distance of about 10.2.
    back.passage = VirtualCamera::Passage::aroundTarget;
    run(0.1f);
    back.setEnabled(true);
    // Ten steps of 0.2 seconds cover the whole change.
    for (int i = 0; i < 10; ++i) {
        run(0.2f);
        EXPECT_NEAR(distanceToBall(), std::hypot(10, 2), 0.01f);
        EXPECT_NEAR(angleBetween(output.forward(), ball.position() - output.position()), 0, 0.1f);
    }
}

TEST_F(VirtualCameraTest, FollowsARollingBallAndKeepsItInSight) {
    auto& chase = make({0, 3, -8}, 10);
    auto& body = chase.node().add<FollowOffset>();
    auto& aim = chase.node().add<AimAtTarget>();
    // Only the distance along z is damped, so the height stays exact. A zone of 0.4 lets the ball
    // stray 0.2 from the middle, which the check below allows for with 0.21.
    body.offset = {0, 3, -8}, body.damping = {0, 0, 1}, aim.softZone = Vec2(0.4f);
    chase.follow = chase.lookAt = &ball;
    run(0.1f);
    for (int i = 0; i < 300; ++i) {
        ball.setPosition(ball.position() + Vec3(0.1f, 0, 0.2f));
        world.frame();
        // Dividing by the size of the view turns pixels into shares, with 0.5 as the middle.
        Vec3 seen = camera.view().toScreen(ball.position()) / Vec3(camera.view().width, camera.view().height, 1);
        ASSERT_NEAR(seen.x, 0.5f, 0.21f);
        ASSERT_NEAR(seen.y, 0.5f, 0.21f);
        ASSERT_NEAR(output.position().y, 3, 0.01f);
    }
    // At rest the distance is the root of 8 * 8 + 3 * 3, about 8.5, so more than 9 means lagging.
    EXPECT_GT(distanceToBall(), 9);  // lags behind while the ball rolls
    run(3);
    EXPECT_NEAR(distanceToBall(), std::hypot(8, 3), 0.05f);
    EXPECT_NEAR(angleBetween(output.forward(), ball.position() - output.position()), 0, 0.5f);
}
