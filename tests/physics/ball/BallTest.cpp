/*
 * Plays whole shots on strips of ground and checks what the ball reports, where it ends and how it
 * looks. A shot is locked in, simulated and recorded, then launched, after which world frames play
 * the record back until the ball is at rest. Event handlers write into strings, so the order of
 * events is compared too. Later tests send a record through JSON, cut it short, or place the ball
 * by hand.
 */
#include "physics/ball/Ball.h"

#include <gtest/gtest.h>

#include "engine/describe/Json.h"
#include "engine/log/Log.h"
#include "engine/picture/Material.h"
#include "physics/Range.h"
#include "physics/ground/BoundaryManager.h"
#include "physics/simulation/SimulationManager.h"

using namespace Game;

namespace {

struct BallTest : testing::Test {
    Range range;
    SimulationManager& manager = Node::create("manager").add<SimulationManager>();
    Ball& ball = addBall();
    Object listener;

    static Ball& addBall() {
        Node& node = Node::create("ball");
        node.layer = layerNamed("Ball");
        node.add<SphereCollider>().radius = 0.1f;
        Ball& ball = node.add<Ball>();
        ball.initialize();
        return ball;
    }
    void addStrip(const char* material, float from, float to, float height = 0) {
        // The box is 2 thick and centred 1 below the height, so its top face lies at the height
        // given.
        range.scene.add(material, CollisionMesh::box({0, height - 1, (from + to) / 2}, {600, 2, to - from}), material,
                        layerNamed("Playable Area"));
    }
    void play(std::shared_ptr<ShotSetupDataModel> setup, float speed = 1) {
        ball.holePosition = range.hole = {0, 0, 700};
        ball.lockInShot(std::move(setup), SimType::SimRecord);
        ball.launchBallSim();
        ball.launch();
        ball.setPlaybackSpeed(speed);
        // The limit of 2500 frames ends the loop for a ball that doesn't stop, so the test can't
        // hang.
        for (int frame = 0; frame < 2500 && ball.isBallInMotion(); ++frame) range.world.frame();
    }
};

}

// Skipping to the end shows nothing, but tells all.
TEST_F(BallTest, AnyPlaybackSpeedTellsTheSameStory) {
    addStrip("Tee", -50, 50);
    addStrip("Concrete", 50, 420);
    addStrip("Bunker", 420, 1200, -2);
    std::string story;
    // The handlers all add to one string, so two runs agree only if the same events came in the
    // same order with the same values.
    auto& events = Ball::events();
    events.onBallLaunch.subscribe(&listener, [&](Ball&) { story += "launch "; });
    events.onBallBounce.subscribe(&listener,
                                  [&](Ball&, const BounceData& b) { story += "bounce " + b.material.value() + " "; });
    events.onBallCollision.subscribe(
        &listener, [&](Ball&, const BounceData&, float magnitude) { story += std::to_string(magnitude) + " "; });
    events.onTerrainChanged.subscribe(&listener,
                                      [&](TerrainType terrain) { story += std::string(enumText(terrain)) + " "; });
    events.onBallStopped.subscribe(&listener,
                                   [&](Ball& stopped) { story += "stopped " + std::to_string(stopped.position().z); });
    std::vector<std::string> stories;
    std::vector<std::string> results;
    // 1 is the reference; 3.7 makes frames fall between the recorded moments, and 1000 jumps to
    // the end almost at once.
    for (float speed : {1.0f, 3.7f, 1000.0f}) {
        story.clear();
        ball.placeBallAtPosition({0, 0.1f, 0});
        play(range.setup(ClubType::Wedge), speed);
        EXPECT_EQ(ball.ballState, Ball::BallStates::BALLSTATE_STOPPED);
        stories.push_back(story);
        auto& r = *ball.shotResultsData;
        // The list of bounces stops at five, but the flags below still take in what the ball
        // touches afterwards.
        EXPECT_EQ(r.bounces->size(), 5u);
        EXPECT_TRUE(r.didBallHitCartPath && r.didBallLandInBunker) << speed;  // long after the fifth
        // Height enters only as over 50 or not, while time and distance must match to the six
        // decimals of to_string.
        results.push_back(std::to_string(r.carryTime) + " " + std::to_string(r.carryDistance) + " " +
                          std::to_string(r.maxHeight > 50));
    }
    EXPECT_EQ(stories[0], stories[1]);
    EXPECT_EQ(stories[0], stories[2]);
    EXPECT_EQ(results[0], results[1]);
    EXPECT_EQ(results[0], results[2]);
    EXPECT_NEAR(ball.shotResultsData->carryTime, 5, 0.5f);  // of the flight, not of the watching
    EXPECT_TRUE(stories[0].starts_with("Tee launch bounce Concrete")) << stories[0];
}

TEST_F(BallTest, WaitsWhileTheFlightIsHeldAndVanishesInWater) {
    addStrip("Tee", -50, 50);
    addStrip("Water", 50, 900);
    bool mayFly = false;
    std::string log;
    Ball::events().onBallTogglePaused.subscribe(&listener,
                                                [&](Ball&, bool isPaused) { log += isPaused ? "held " : "free "; });
    Ball::events().onBallHitWater.subscribe(&listener, [&](Ball&) { log += "splash "; });
    Ball::events().onBallStopped.subscribe(&listener,
                                           [&](Ball& stopped) { log += stopped.node().isActive() ? "seen" : "gone"; });
    ball.placeBallAtPosition({0, 0.1f, 0});
    ball.lockInShot(range.setup(ClubType::Wedge), SimType::SimRecord);
    ball.launchBallSim();
    ball.launch();
    // Asked during playback: while it says false the record doesn't advance, so replayElapsed is
    // still 0 after 60 frames.
    ball.ballFlightPredicate = [&] { return mayFly; };
    for (int i = 0; i < 60; ++i) range.world.frame();
    EXPECT_EQ(ball.replayElapsed, 0);
    mayFly = true;
    for (int i = 0; i < 1000 && ball.isBallInMotion(); ++i) range.world.frame();
    // The ball is switched off before onBallStopped is sent, hence gone and not seen.
    EXPECT_EQ(log, "held free splash gone");
    EXPECT_TRUE(ball.shotResultsData->isBallInWater);
}

TEST_F(BallTest, OnWaterItLiesInTheNearestHazard) {
    Node& hole = Node::create("hole");
    auto strip = [&](float from, float to) {
        Boundary& made = hole.add<Boundary>(std::vector<Vec2>{{-500, from}, {500, from}, {500, to}, {-500, to}});
        made.ResetBoundingBox();
        return Ref<Boundary>(&made);
    };
    auto& borders = hole.add<BoundaryManager>();
    borders.OuterBoundary = strip(-100, 2000);
    // The farther strip is listed first, so the answer 1 can't come from taking the first. The
    // ball stops in water before z = 360, inside neither outline, and the nearer edge decides: 360
    // rather than 900.
    borders.Hazards = {strip(900, 1000), strip(360, 700)};  // drawn beside the shore
    range.world.part<CurrentHole>().boundaryManager = &borders;
    addStrip("Tee", -50, 50);
    addStrip("Water", 50, 900);
    ball.placeBallAtPosition({0, 0.1f, 0});
    play(range.setup(ClubType::Wedge));
    ASSERT_TRUE(ball.shotResultsData->isBallInWater);
    ASSERT_LT(ball.position().z, 360);
    EXPECT_EQ(ball.shotResultsData->inHazardIndex, 1);
}

TEST_F(BallTest, ARecordThatTravelledEndsWhereTheShotEnded) {
    addStrip("Green", -50, 900);
    ball.placeBallAtPosition({0, 0.1f, 0});
    auto setup = range.setup(ClubType::ShortIron);
    play(setup);
    Vec3 end = ball.position();
    auto received = std::make_shared<ShotReplayDataModel>();
    readJsonInto(*received, writeJson(*ball.shotRecorder->replay));
    // Fewer snapshots survive the text than were recorded, so the thinner record must still lead
    // to within 0.002 of the same end.
    EXPECT_LT(received->snapshotCount(), ball.shotRecorder->replay->snapshotCount());
    ball.launchFromReplayData(setup, received);
    for (int i = 0; i < 1500 && ball.isBallInMotion(); ++i) range.world.frame();
    EXPECT_NEAR(glm::distance(ball.position(), end), 0, 0.002f);
    // The results list at most five bounces, whatever the number of collisions in the record: 3
    // give 3, 8 give 5.
    EXPECT_EQ(ball.shotResultsData->bounces->size(), received->collisions.size() < 5 ? received->collisions.size() : 5);
}

TEST_F(BallTest, ARecordThatLostItsEndStopsAtItsLastSnapshot) {
    addStrip("Green", -50, 900);
    ball.placeBallAtPosition({0, 0.1f, 0});
    auto setup = range.setup(ClubType::ShortIron);
    play(setup);
    const Vec3 before = ball.position();
    auto received = std::make_shared<ShotReplayDataModel>();
    // An empty record is refused before anything changes: the ball stays at rest where it was.
    EXPECT_FALSE(ball.launchFromReplayData(setup, received)) << "there is nothing to see";
    EXPECT_FALSE(ball.isBallInMotion());
    EXPECT_EQ(ball.position(), before);

    Json cut = toJson(*ball.shotRecorder->replay);
    // Without a settle time and results the record no longer says how the shot ended; the
    // snapshots are left to tell.
    cut["settleTime"] = 0;
    cut["results"] = Json::object();
    readJsonInto(*received, writeJson(cut));
    // The sizes are worked out before the first cut, and each pass shortens the same record: half
    // of it first, then a single snapshot, the least that can be played.
    for (std::size_t left : {received->snapshots.size() / 2, std::size_t(1)}) {
        received->snapshots.resize(left);
        received->snapshotTimes.resize(left);
        // Taken before the launch, to show that playback leaves the received record unchanged.
        const std::string text = writeJson(*received);
        ASSERT_TRUE(ball.launchFromReplayData(setup, received));
        for (int i = 0; i < 1500 && ball.isBallInMotion(); ++i) range.world.frame();
        ASSERT_FALSE(ball.isBallInMotion()) << left;
        const Vec3 last = received->lastSnapshot().position;
        EXPECT_EQ(ball.position(), last);
        EXPECT_EQ(ball.shotResultsData->stopPosition, last) << "from there they play on";
        EXPECT_EQ(writeJson(*received), text) << "the server knows it by its text";
    }
}

TEST_F(BallTest, IsPlacedOnTheGroundWhateverItsHeight) {
    struct Row {
        const char* ground;
        float height, offset;
    };
    // The offset is how far above the ground the ball's position comes to rest, and it differs by
    // material: on Bunker at 29.1 the ball lies at 29.151.
    for (auto& row : {Row{"Green", -300, 0.0843f}, Row{"Bunker", 29.1f, 0.051f}, Row{"Fairway", 700, 0.081f}}) {
        Collider& ground = range.scene.add(row.ground, CollisionMesh::box({0, row.height - 1, 0}, {50, 2, 50}),
                                           row.ground, layerNamed("Playable Area"));
        ball.placeBallAtPosition({3, row.height + 2, 4});
        EXPECT_NEAR(ball.position().y, row.height + row.offset, 1e-3f) << row.ground;
        EXPECT_EQ(enumText(ball.currentTerrainUnderBall()), row.ground);
        EXPECT_NEAR(ball.getValidBallPosition({3, row.height + 40, 4}).y, row.height + row.offset, 1e-3f) << row.ground;
        // Removed so that the next row finds its own ground alone; after the last row none is left
        // for the checks below.
        range.scene.remove(ground);
    }
    LogCapture log;
    ball.placeBallAtPosition({3, 20, 4});  // nothing anywhere
    EXPECT_EQ(ball.position(), Vec3(3, 20, 4));
    EXPECT_TRUE(log.contains("Couldn't find ground") && log.contains("SECOND PLACEMENT FAILED"));
    // With no ground the answer is 500 above the point asked for, 20 giving 520, whereas placement
    // left the ball where it was told.
    EXPECT_EQ(ball.getValidBallPosition({3, 20, 4}), Vec3(3, 520, 4));
}

TEST_F(BallTest, PlacedDuringItsFlightItLiesThere) {
    addStrip("Green", -50, 900);
    ball.placeBallAtPosition({0, 0.1f, 0});
    ball.lockInShot(range.setup(ClubType::Wedge), SimType::SimRecord);
    ball.launchBallSim();
    ball.launch();
    for (int i = 0; i < 60; ++i) range.world.frame();
    ASSERT_GT(ball.position().y, 5);
    ball.placeBallAtPosition({3, 0.1f, 40});
    const Vec3 place = ball.position();
    // Sixty more frames show that the interrupted flight doesn't pull the ball away again.
    for (int i = 0; i < 60; ++i) range.world.frame();
    EXPECT_FALSE(ball.isBallInMotion());
    EXPECT_EQ(ball.position(), place);
}

TEST_F(BallTest, TakesTheLookOfItsDesign) {
    struct Designs : Object, BallModelsApi {
        MeshRenderer* getMeshRenderer(const std::string& ballId) override {
            return ballId == "swan" ? &design : nullptr;
        }
        void preload(const std::string& ballId) override { preloaded += ballId; }
        MeshRenderer& design = Node::create("swan").add<MeshRenderer>();
        std::string preloaded;
    } designs;
    designs.design.setMaterial(std::make_shared<Material>());
    range.world.part<BallModels>().api = &designs;
    Ball* made = Ball::createBall("swan", true);
    ASSERT_TRUE(made);
    EXPECT_EQ(made->getRadius(), 0.1f);
    EXPECT_EQ(made->node().name(), "swan");
    EXPECT_EQ(made->node().findBelow<MeshRenderer>()->sharedMaterial(), designs.design.sharedMaterial());
    EXPECT_EQ(designs.preloaded, "swan");
    // The lookup gives null for this name, and the ball keeps the id it had.
    made->updateMeshRenderer("unknown", false);
    EXPECT_EQ(made->ballId, "swan");
    ASSERT_TRUE(Ball::createDummyBall());
}
