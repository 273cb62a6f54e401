/*
 * Loads the course flag from its blueprint into a world with a manual clock and checks how it
 * answers to wind, to a ball that comes near and to a camera. The fixture makes a fresh flag and
 * ball for each test; run passes time frame by frame and cloths sums up the state of the cloth
 * renderers. State is read at once where the flag must answer within the call, and after run where
 * it moves over time.
 */
#include "presentation/effects/Flag.h"

#include <gtest/gtest.h>

#include "engine/blueprint/Blueprint.h"
#include "engine/picture/Camera.h"

namespace Game {

namespace {

struct SampleEye : Component, HoleCameraApi {
    void resetPreviousCamera() override {}
    Node* currentCamera() const override { return &node(); }
    Ball* ballInView() const override { return nullptr; }
    bool isInView(const Vec3&) const override { return true; }
};

struct FlagTest : testing::Test {
    World world{{.clock = std::make_shared<ManualClock>(), .usesThreads = false}};
    World::Scope scope{world};
    Flag& flag = *Blueprint::load(world, "GolfAssets/Courses/Common/Flag")->instantiate().get<Flag>();
    Ball& ball = Node::create("Ball").add<Ball>();

    void run(float seconds) {
        for (int i = 0; i < int(seconds * 60); ++i) world.frame();
    }
    // One character for each renderer in the order of the list, so "-1--------" means that just
    // the second of ten is active.
    std::string cloths() {
        std::string shown;
        for (const auto& cloth : flag.animatedFlagRenderers) shown += cloth->node().isActive() ? '1' : '-';
        return shown;
    }
};

}

TEST_F(FlagTest, TheStrongerTheWindTheMoreLevelItsCloth) {
    Wind wind;
    wind.dir = Vec3(1, 0, 0);
    const std::pair<float, const char*> winds[] = {
        {0, "1---------"}, {1, "-1--------"}, {3.9f, "---1------"}, {30, "---------1"}};
    for (const auto& [speed, shown] : winds) {
        wind.speed = speed;
        flag.setWind(wind);
        EXPECT_EQ(cloths(), shown) << speed;
    }
    run(1);
    EXPECT_GT(flag.animatedFlagRoot->forward().x, 0.99f);
    flag.setIsVisible(false);
    EXPECT_EQ(cloths(), "----------");
    flag.setIsVisible(true);
    EXPECT_EQ(cloths(), "---------1");
}

TEST_F(FlagTest, ItRisesBeforeTheBallThatItWatchesAndGoesBackForTheNext) {
    Node& pin = Node::create("Pin");
    pin.setPosition({100, 5, 0});
    int placed = 0;
    // Subscribed before placeAtPin, because the event is raised within that call and the count is
    // read right after it.
    Flag::OnFlagPlaced().subscribe(&pin, [&](Flag&) { ++placed; });
    flag.placeAtPin(pin);
    EXPECT_EQ(placed, 1);
    ball.holePosition = pin.position();
    ball.node().setPosition({80, 5, 0});
    flag.resetBallToMonitor(&ball);
    run(1);
    EXPECT_EQ(flag.node().position().y, 5) << "20 feet away";
    // From 20 feet to 10 feet away along x; now the flag goes up by 2, from height 5 to 7.
    ball.node().setPosition({90, 5, 0});
    run(1);
    EXPECT_NEAR(flag.node().position().y, 7, 0.01f);
    // Height is read without a frame in between: taking the ball away must put the flag down
    // within the call, and the second after it must not raise it again.
    flag.resetBallToMonitor(nullptr);
    EXPECT_EQ(flag.node().position().y, 5);
    run(1);
    EXPECT_EQ(flag.node().position().y, 5);
}

TEST_F(FlagTest, ItsHeightOnTheScreenSaysWhoSeesIt) {
    EXPECT_EQ(flag.getFlagHeightInPixels(), 0) << "no camera";
    Node& eye = Node::create("Camera");
    eye.add<Camera>().field = 60;
    CourseParts::current().cameras = eye.add<SampleEye>();
    eye.setPosition(flag.animatedFlagRoot->parent()->toWorld({0, 3, 0}) - Vec3(0, 0, 178.2f));
    EXPECT_EQ(flag.getFlagHeightInPixels(), 56);
    flag.setIsVisible(false);
    EXPECT_EQ(flag.getFlagHeightInPixels(), 0);
}

}
