/*
 * Rolls a ball as a physics body on a green with a cup and checks rest, sinking, cancelling, boost
 * pads and checkpoints. A launch locks in the shot, hands the ball to the physics component,
 * simulates and starts playback; watch runs frames until the ball stops. A shot takes over the
 * scene's stepping and makes the body non-kinematic, and both must be given back when it ends or
 * is cancelled.
 */
#include <gtest/gtest.h>

#include "physics/Range.h"
#include "physics/ball/Ball.h"
#include "physics/ball/BallLoomPhysics.h"
#include "physics/ball/MiniGolfCourse.h"
#include "physics/simulation/SimulationManager.h"

using namespace Game;

namespace {

struct MiniGolfTest : testing::Test, ICheckpointManager {
    Range range;
    SimulationManager& manager = Node::create("manager").add<SimulationManager>();
    Ball* ball = nullptr;
    BallLoomPhysics* physics = nullptr;
    std::string checkpoints;

    MiniGolfTest() {
        range.addGreenWithCup({0, 0, 10});
        // The physics below is set up for MGGreen, so the ground around the start gets that
        // material; the scene hands out const colliders, hence the cast.
        for (auto& ground : range.scene.overlapping({0, 0, 3}, 1, allLayers))
            const_cast<Collider*>(ground)->material = &PhysicMaterial::named("MGGreen");
        Node& node = Node::create("ball");
        node.layer = layerNamed("Ball");
        node.add<SphereCollider>().radius = 0.1f;
        ball = &node.add<Ball>();
        ball->initialize();
        ball->holePosition = range.hole;
        physics = &node.add<BallLoomPhysics>();
        // The fixture itself is the checkpoint manager and collects the ids in a string.
        physics->setup(*ball, "MGGreen", this);
        ball->placeBallAtPosition({0, 0.1f, 0});
    }
    void onCheckpointReached(const std::string& id) override { checkpoints += id + " "; }

    Node& addTrigger(const char* material, const Vec3& at, const Vec3& size) {
        Node& node = Node::create(material);
        node.setPosition(at);
        auto& box = node.add<BoxCollider>();
        box.size = size, box.trigger = true, box.material = material;
        box.refresh();
        return node;
    }
    void launch(float feetPerSecond, const Vec3& direction = forward) {
        auto setup = range.setup(ClubType::Putter);
        setup->shot = std::make_shared<ShotImpulseSpin>(direction * (feetPerSecond / 0.52f), Vec3(0));
        ball->lockInShot(setup, SimType::SimRecord);
        // Goes between lockInShot and launchBallSim, so that the simulation about to start uses
        // this physics.
        ball->setBallLoomPhysics(*physics);
        ball->launchBallSim();
        ball->launch();
    }
    void watch() {
        for (int i = 0; i < 2500 && ball->isBallInMotion(); ++i) range.world.frame();
    }
};

}

TEST_F(MiniGolfTest, BallRollsComesToRestAndLosesNothingAtSeams) {
    launch(5, right);
    EXPECT_FALSE(range.scene.stepsByItself);
    EXPECT_FALSE(physics->body()->isKinematic);
    watch();
    EXPECT_EQ(ball->ballState, Ball::BallStates::BALLSTATE_STOPPED);
    EXPECT_EQ(ball->ballSimulation->stopReason, BallSimStop::Natural);
    EXPECT_GT(ball->position().x, 8);
    EXPECT_NEAR(ball->position().y, 0.1f, 0.01f);
    EXPECT_NEAR(ball->position().z, 0, 0.01f);  // no edge turned it aside
    EXPECT_TRUE(range.scene.stepsByItself && physics->body()->isKinematic && !physics->simulationRunning());
}

TEST_F(MiniGolfTest, BallInTheCupIsSunkHoweverItGotThere) {
    launch(5);
    watch();
    EXPECT_EQ(ball->ballState, Ball::BallStates::BALLSTATE_SUNK);
    EXPECT_TRUE(ball->shotRecorder->replay->sunk && ball->shotResultsData->isBallInCup);

    ball->placeBallAtPosition({0, 0.1f, 0});
    launch(0);
    // Put below the green inside the cup after a launch without speed, so being sunk can't depend
    // on an impact.
    ball->node().setPosition({0, -0.45f, 10});  // lies there without ever having hit the floor
    watch();
    EXPECT_TRUE(ball->ballSimulation->isSunk() && ball->shotRecorder->replay->sunk);
}

TEST_F(MiniGolfTest, CancellingGivesTheBallBack) {
    launch(5, right);
    ball->ballSimulation->advanceStep(false);
    manager.cancelAll();
    EXPECT_TRUE(range.scene.stepsByItself && physics->body()->isKinematic && !physics->simulationRunning());
    EXPECT_EQ(physics->body()->velocity, Vec3(0));
    auto cancelled = ball->ballSimulation;
    launch(5, right);
    // The old simulation lets go late, after the second launch, and mustn't stop the physics or
    // hand stepping back to the scene.
    cancelled->dropped();  // a newer shot has the ball
    EXPECT_TRUE(physics->simulationRunning() && !range.scene.stepsByItself);
    watch();
    EXPECT_GT(ball->position().x, 8);
}

TEST_F(MiniGolfTest, PadsPushDuringTheShotAndCheckpointsCountAsThePlayerSeesThem) {
    auto& pad = addTrigger("MGBoost", {2, 0.1f, 0}, {1, 1, 1}).add<MiniGolfBoost>();
    pad.boostType = MiniGolfBoost::BoostType::KeepVelocityDirection;
    pad.boostPower = 600, pad.cooldown = -1;
    addTrigger("MGCheckpoint", {6, 0.1f, 0}, {0.02f, 1, 1}).add<MiniGolfCheckpoint>().checkpointId = "bend";
    launch(5, right);
    // Simulating uses up the pad at once, but the checkpoint is reported only when playback passes
    // it.
    manager.update();  // the whole shot is simulated before it is seen
    EXPECT_TRUE(ball->ballSimulation->isSettled());
    EXPECT_EQ(physics->usedBoosts().size(), 1u);
    EXPECT_FALSE(pad.canBoost);
    EXPECT_EQ(checkpoints, "");
    watch();
    EXPECT_EQ(checkpoints, "bend ");
    EXPECT_GT(ball->position().x, 14);
    // With a cooldown of -1 the pad stayed used after its one push; the next launch readies it
    // again.
    launch(1);
    EXPECT_TRUE(pad.canBoost);
    manager.cancelAll();
}
