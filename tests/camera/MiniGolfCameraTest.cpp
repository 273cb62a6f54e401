/*
 * Films putts on a short green with the mini golf cameras and checks where they stand, that the
 * ball stays in view, and that an abandoned view leaves nothing waiting. The fixture builds the
 * managers, the green and a ball with its physics by hand. A test makes a sequence, which is then
 * cut to before the ball is struck, and advances the world frame by frame until doneEvent fires or
 * the view is left. The last test leaves the manager's sequences aside and checks how a wall in
 * the line of sight turns see-through and solid again.
 */
#include <gtest/gtest.h>

#include "Leavings.h"
#include "camera/GolfCameraManager.h"
#include "camera/flight/MiniGolfFlightCameraSequence.h"
#include "camera/flight/PhysicsBallFlightCameraSequence.h"
#include "camera/sequences/SwingCameraSequence.h"
#include "engine/blueprint/Blueprint.h"
#include "models/HoleResult.h"
#include "physics/Range.h"
#include "physics/ball/BallLoomPhysics.h"
#include "physics/ball/MiniGolfCourse.h"
#include "physics/ground/GolfGameLayers.h"
#include "physics/simulation/SimulationManager.h"

using namespace Game;

namespace {

struct SampleMiniGolfer : GolferBase {
    bool isPutting() const override { return true; }
    float getClubStat(ClubStatType, const ClubProgressionItem*) const override { return 0; }
};

// A lane to a cup, with a wall in the way of the view.
struct MiniGolfCameraTest : testing::Test {
    Range range;
    Object listener;
    SampleMiniGolfer& golfer = Node::create("golfer").add<SampleMiniGolfer>();
    GolfCameraManager* cameras = nullptr;
    Ball* ball = nullptr;

    MiniGolfCameraTest() {
        Node& managers = Node::create("managers");
        managers.add<EventBusRef>();
        managers.add<SimulationManager>();
        Blueprint::load(range.world, "GolfAssets/Camera/CMMainCamera")->instantiate();
        cameras = &managers.add<GolfCameraManager>();
        range.addGreenWithCup({0, 0, 10});
        // The overlap query hands out const colliders, hence the cast. All ground touched by a
        // sphere of radius 1 around z = 3, on the way to the cup, gets the material that the
        // ball's physics are set up with below.
        for (auto& ground : range.scene.overlapping({0, 0, 3}, 1, allLayers))
            const_cast<Collider*>(ground)->material = &PhysicMaterial::named("MGGreen");
        Node& node = Node::create("ball");
        node.layer = layerNamed("Ball");
        node.add<SphereCollider>().radius = 0.1f;
        golfer.ball = ball = &node.add<Ball>();
        ball->initialize();
        ball->holePosition = range.hole;
        node.add<BallLoomPhysics>().setup(*ball, "MGGreen", nullptr);
        ball->placeBallAtPosition({0, 0.1f, 0});
        // Nothing else in this scene scores the shot, so the fixture reports a result as soon as
        // the ball stops. Flights that wait for a complete result can then finish.
        Ball::events().onBallStopped.subscribe(&listener, [](Ball& stopped) {
            ShotResultEvents::current().onShotResultsComplete(stopped, HoleResult::Par, nullptr, 1);
        });
    }
    template <class T>
    T& make(const std::string& name) {
        T& made = *cameras->CreateSequence<T>(name);
        made.golfer = golfer;
        made.ball = ball;
        return made;
    }
    // The cut comes first, so the flight camera is already current when the ball starts. Direction
    // has to be of unit length, since it is scaled by the speed: 3 feet per second gives an
    // impulse of 3 / 0.52, about 5.8.
    void strike(GolfCameraSequence& flight, float feetPerSecond, const Vec3& direction) {
        cameras->CutToSequence(flight);
        auto setup = range.setup(ClubType::Putter);
        setup->shot = std::make_shared<ShotImpulseSpin>(direction * (feetPerSecond / 0.52f), Vec3(0));
        ball->lockInShot(setup, SimType::SimRecord);
        ball->setBallLoomPhysics(*ball->node().get<BallLoomPhysics>());
        ball->launchBallSim();
        ball->launch();
    }
    // Returns 0 if the flight is not done within 2000 frames, so comparing the result with 1
    // catches both a view that never ends and one that ends twice in its last frame. Visibility is
    // asked for only while the ball moves.
    int watch(GolfCameraSequence& flight, float feetPerSecond, const Vec3& direction) {
        int dones = 0;
        flight.doneEvent.subscribe(&listener, [&] { ++dones; });
        strike(flight, feetPerSecond, direction);
        for (int i = 0; i < 2000 && !dones; ++i) {
            range.world.frame();
            EXPECT_LE(range.world.part<Scenery>().cameras.size(), 1u);
            if (ball->isBallInMotion()) EXPECT_TRUE(cameras->isInView(ball->position())) << i;
        }
        return dones;
    }
};

}

TEST_F(MiniGolfCameraTest, StandsLowBehindTheBallAndFacesTheNextCheckpoint) {
    Node& checkpoint = Node::create("bend");
    checkpoint.setPosition({0, 5, 8});
    auto& putt = make<MiniGolfPuttCameraSequence>("MiniGolfPuttingCamera");
    putt.targetTransform = &checkpoint;
    putt.transitionType = CamTransitionType::FADEIN;
    cameras->CutToSequence(putt);
    const Vec3 eye = cameras->CurrentCameraTransform()->position() - ball->position();
    // The checkpoint is 5 up, yet the eye stays 1.5 above and exactly 4 behind the ball: it gives
    // the direction along the ground but no tilt.
    EXPECT_NEAR(glm::distance(eye, Vec3(0, 1.5f, -4)), 0, 0.01f);
    putt.rotateAroundPoint(90, ball->position(), ball->position());
    // A quarter turn about the ball takes the offset of -4 from z to x. The ball lies at x = 0, so
    // the position can be compared directly.
    EXPECT_NEAR(cameras->CurrentCameraTransform()->position().x, -4, 0.01f);
}

TEST_F(MiniGolfCameraTest, FollowsTheBallAndThenShowsWhereItLies) {
    Node& flag = Node::create("flag");
    flag.setPosition(ball->holePosition);
    auto& putt = make<MiniGolfPuttCameraSequence>("MiniGolfPuttingCamera");
    putt.targetTransform = &flag;
    putt.transitionType = CamTransitionType::FADEIN;
    cameras->CutToSequence(putt);
    auto& flight = make<MiniGolfFlightCameraSequence>("MiniGolfFlightCamera");
    flight.updateTargetCheckpoint({&flag, true});
    // The putt starts about 18 degrees to the side of the cup, so the ball misses it and the
    // closing view has to hold both ball and hole.
    EXPECT_EQ(watch(flight, 3, normalized(Vec3(1, 0, 3))), 1);
    EXPECT_FALSE(ball->shotResultsData->isBallInCup);
    EXPECT_TRUE(cameras->isInView(ball->position()) && cameras->isInView(ball->holePosition));
}

TEST_F(MiniGolfCameraTest, AViewThatIsLeftWhileItFilmsLeavesNothing) {
    auto frames = [&](int count) {
        while (count-- > 0) range.world.frame();
    };
    auto lookAtBall = [&] {
        auto& putt = make<MiniGolfPuttCameraSequence>("MiniGolfPuttingCamera");
        putt.transitionType = CamTransitionType::FADEIN;
        cameras->CutToSequence(putt);
        frames(300);
        return leavingsIn(range.world);
    };
    lookAtBall();
    const Vec3 way = normalized(Vec3(1, 0, 3));
    watch(make<MiniGolfFlightCameraSequence>("MiniGolfFlightCamera"), 3, way);  // the ball keeps its last record
    // Taken after one complete shot, because the record that the ball keeps from it would
    // otherwise count as something left behind.
    const Leavings before = lookAtBall();
    for (int moment : {0, 20, 150, 300}) {
        for (bool isCancelled : {true, false}) {
            ball->placeBallAtPosition({0, 0.1f, 0});
            auto& flight = make<MiniGolfFlightCameraSequence>("MiniGolfFlightCamera");
            strike(flight, 3, way);
            // Switched on by hand, so that the checker, too, is there to be cleaned up when the
            // flight is left.
            flight.setupTransparencyChecker();
            frames(moment);
            // Subscribed only after the frames have run: a flight that ended by itself before this
            // moment is no failure, but a doneEvent caused by leaving it is.
            flight.doneEvent.subscribe(&listener, [] { ADD_FAILURE() << "done"; });
            isCancelled ? flight.cancelSequence() : cameras->reset();
            EXPECT_EQ(lookAtBall(), before) << "left in frame " << moment;
            EXPECT_EQ(range.world.part<Scenery>().cameras.size(), 1u);
            EXPECT_EQ(range.world.findAll<VirtualCamera>(true).size(), 0u);
            EXPECT_EQ(range.world.findAll<GolfCameraSequence>(true).size(), 1u);
        }
    }
    // A sequence that was made but never cut to has to clean up after itself when its node is
    // destroyed.
    make<MiniGolfFlightCameraSequence>("MiniGolfFlightCamera").node().destroy();  // it never films
    EXPECT_EQ(lookAtBall(), before);
}

TEST_F(MiniGolfCameraTest, AChaseEndsWithTheHoleAhead) {
    EXPECT_EQ(watch(make<PhysicsBallFlightCameraSequence>("Chase"), 3, normalized(Vec3(1, 0, 3))), 1);
    const Vec3 look = ball->position() - cameras->CurrentCameraTransform()->position();
    // Both directions are flattened, so only the heading counts: seen from the camera, the hole
    // lies behind the ball to within 2 degrees.
    EXPECT_LT(angleBetween(projectOnPlane(look, up), projectOnPlane(ball->holePosition - ball->position(), up)), 2);
}

TEST_F(MiniGolfCameraTest, WhatHidesTheBallTurnsSeeThroughForThatTime) {
    Node& wall = Node::create("wall");
    wall.layer = layerNamed(GolfGameLayers::LAYER_TRANSPARENT_OBJECT);
    wall.setPosition({0, 0, -2});
    auto& box = wall.add<BoxCollider>();
    // The eye is at height 1.5 and z = -4, the ball at 0.1 and z = 0, so the line between them
    // passes z = -2 at a height of 0.8. The box is 2 high around y = 0 and reaches up to 1, just
    // enough to block it.
    box.size = {2, 2, 0.2f};
    auto& renderer = wall.add<MeshRenderer>();
    wall.add<MiniGolfTransparentObject>();
    Node::create("holes").add<MiniGameHoleManager>().transparentShaderObject = "GLASS";
    Node& eye = Node::create("eye");
    eye.setPosition({0, 1.5f, -4});
    eye.add<MiniGolfCameraTransparencyChecker>().ball = ball;
    for (int i = 0; i < 12; ++i) range.world.frame();
    EXPECT_NEAR(renderer.sharedMaterial()->color().a, 0.3f, 0.01f);
    EXPECT_EQ(renderer.sharedMaterial()->blend, Blend::Normal);
    EXPECT_TRUE(renderer.sharedMaterial()->isEnabled("GLASS"));
    // Steps of 0.2 seconds are long against the fade, which must stop at 0.3 and not overshoot or
    // swing around it.
    for (int i = 0; i < 5; ++i) range.world.frame(0.2f);  // where few pictures are drawn, too
    EXPECT_NEAR(renderer.sharedMaterial()->color().a, 0.3f, 0.01f);
    // With the checker gone nothing reports the wall as hiding the ball any more, so it has to
    // return to full opacity and to drawing without blending.
    eye.destroy();
    for (int i = 0; i < 16; ++i) range.world.frame();
    EXPECT_EQ(renderer.sharedMaterial()->color().a, 1);
    EXPECT_EQ(renderer.sharedMaterial()->blend, Blend::None);
}
