/*
 * Rolls a ball along a walled lane into the cup with pointer events and real frames. The fixture
 * lays the lane, sets up the mini golf state and listens for its done event, upon which roll()
 * launches the ball and counts the shot. The test enters the state before each shot, turns the
 * view until it faces the cup, then pulls and lets go. missed() is the feedback that steers both
 * ways of turning.
 */
#include <gtest/gtest.h>

#include "../physics/Range.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/input/Input.h"
#include "engine/interface/Canvas.h"
#include "physics/ball/BallLoomPhysics.h"
#include "physics/ball/MiniGolfCourse.h"
#include "physics/simulation/SimulationManager.h"
#include "play/modes/GameModeApis.h"
#include "play/states/MiniGolfState.h"

using namespace Game;

namespace {

// A lane of mini golf between two walls, with a pad on the way: the ball is rolled by a finger alone.
struct TouchedLane : testing::Test {
    // Stands in for the game mode and gives the state just what it asks for: the golfer and the
    // checkpoint to look at first.
    struct Mode : Component, IContainsGolfer, IMiniGolfCheckpoints {
        Golfer* golfer = nullptr;
        Node* next = nullptr;
        Golfer* getGolfer() const override { return golfer; }
        Node* getFirstCheckpoint() const override { return next; }
    };

    // Comes before the members below, which are built in this order: `world` refers into it.
    Range range;
    World& world = range.world;
    Node& managers = Node::create("managers");
    Node& root = Node::create("Canvas");
    Canvas& canvas = root.add<Canvas>();
    Object listener;
    Golfer* golfer = nullptr;
    Ball* ball = nullptr;
    BallLoomPhysics* physics = nullptr;
    MiniGolfState* state = nullptr;
    int shots = 0;
    const Vec3 cup{7, 0, 10};

    TouchedLane() {
        managers.add<EventBusRef>();
        managers.add<SimulationManager>();
        Blueprint::load(world, "GolfAssets/Camera/CMMainCamera")->instantiate();
        managers.add<GolfCameraManager>();
        layTheLane();
        golfer = &Node::create("golfer").add<Golfer>();
        golfer->ball = makeBall();
        golfer->shotSetupData = range.setup(ClubType::Putter);

        auto& mode = root.add<Mode>();
        mode.golfer = golfer;
        mode.next = &Node::create("checkpoint");
        mode.next->setPosition({-4, 0, 10});  // the first look goes past the cup
        state = &Node::create("states").add<MiniGolfState>();
        state->objectData = mode;
        state->setup();
        world.find<MiniGolfUI>()->loadState = UIView::LoadState::DONE_LOADING;
        // Takes the place of what a mode would do after a shot. Since this is the one caller of
        // roll(), `shots` also shows whether a mere turn has set the ball off.
        GameState::events().done.subscribe(&listener, [this](GameState&) { roll(); });
    }

    void layTheLane() {
        range.addGreenWithCup(cup);
        for (auto& ground : range.scene.overlapping({0, 0, 3}, 1, allLayers))
            const_cast<Collider*>(ground)->material = &PhysicMaterial::named("MGGreen");
        // A quarter turn on the ground: way is about (0.57, 0, 0.82), aside about (0.82, 0,
        // -0.57).
        const Vec3 way = normalized(cup), aside(way.z, 0, -way.x);
        // Boxes are made as triggers, so walls have to be set solid; the pad stays a trigger. The
        // walls are 20 long around a way of about 12.2, which takes them some 3.9 past the cup,
        // where the end wall closes the lane.
        for (float side : {-3.0f, 3.0f}) addBox("MGWall", cup * 0.5f + aside * side, {0.5f, 2, 20}).trigger = false;
        addBox("MGWall", cup + way * 4.0f, {7, 2, 0.5f}).trigger = false;
        auto& pad = addBox("MGBoost", cup * 0.3f, {1, 1, 1}).node().add<MiniGolfBoost>();
        pad.boostType = MiniGolfBoost::BoostType::KeepVelocityDirection;
        pad.boostPower = 100, pad.cooldown = -1;
    }
    BoxCollider& addBox(const char* material, const Vec3& at, const Vec3& size) {
        Node& node = Node::create(material);
        node.setPosition(at);
        // Turns the box's z along the lane, so the third number of a size is its length that way.
        node.setRotation(lookRotation(cup));
        auto& box = node.add<BoxCollider>();
        box.size = size, box.trigger = true, box.material = material;
        box.refresh();
        return box;
    }
    Ball* makeBall() {
        Node& node = Node::create("ball");
        node.layer = layerNamed("Ball");
        node.add<SphereCollider>().radius = 0.1f;
        ball = &node.add<Ball>();
        ball->initialize();
        ball->holePosition = cup;
        physics = &node.add<BallLoomPhysics>();
        physics->setup(*ball, "MGGreen", nullptr);
        // As high as the radius, so the ball starts resting on the ground.
        ball->placeBallAtPosition({0, 0.1f, 0});
        return ball;
    }
    void roll() {
        ++shots;
        // Pairs with onEnterState in the test, which enters the state anew for the next shot.
        state->onExitState();
        ball->lockInShot(golfer->shotSetupData, SimType::SimRecord);
        ball->setBallLoomPhysics(*physics);
        ball->launchBallSim();
        ball->launch();
    }

    void run(int frames) {
        while (frames-- > 0) world.frame();
    }
    void touch(InputKind kind, Vec2 pixels) {
        world.part<Input>().push({.kind = kind, .pointer = 1, .position = pixels});
        // Steps at once, so each event gets a frame of its own and missed() is up to date after
        // it.
        world.frame();
    }
    // How far the cup lies to the right of where the player looks, in degrees.
    float missed() {
        const Vec3 view = GolfCameraManager::instance()->CurrentCameraTransform()->forward();
        const Vec3 way = cup - ball->position();
        // The difference of two headings may pass half a turn; this brings it back, so 190 to the
        // right becomes 170 to the left.
        return std::remainder((std::atan2(way.x, way.z) - std::atan2(view.x, view.z)) * toDegrees, 360.0f);
    }
    Vec2 placeOfBall() {
        const Element& shown = *Element::of(*world.find<MiniGolfUI>()->node().child("meter/ball"));
        return canvas.toPixels(shown.worldRect().center());
    }

    // Further to the side than can be aimed, until the view has come round; then back, and nothing rolls.
    void turnByPulling() {
        const Vec2 rest = placeOfBall();
        touch(InputKind::PointerDown, rest);
        // Pulls to the side away from the cup. The rest of the turn, below 12 degrees, is left to
        // turnBySwiping.
        for (int i = 0; i < 300 && std::abs(missed()) > 12; ++i)
            touch(InputKind::PointerMove, rest + Vec2(missed() > 0 ? -300 : 300, 20));
        // Back to rest and held there for a while before the release, so that no pull is left that
        // would count as a shot.
        touch(InputKind::PointerMove, rest);
        run(15);
        touch(InputKind::PointerUp, rest);
        run(30);
    }
    void turnBySwiping() {
        Vec2 finger(540, 300);
        touch(InputKind::PointerDown, finger);
        for (int i = 0; i < 200 && std::abs(missed()) > 0.3f; ++i) {
            // A cup on the right draws the finger to the left. The steps shrink near the goal, so
            // it does not swing past: 2 degrees give the full 20 pixels, 0.5 degrees give 7.5.
            finger.x -= std::clamp(missed() * 15, -20.0f, 20.0f);
            touch(InputKind::PointerMove, finger);
        }
        touch(InputKind::PointerUp, finger);
        run(5);
    }
    void pull(float length) {
        const Vec2 rest = placeOfBall();
        touch(InputKind::PointerDown, rest);
        for (int i = 1; i <= 10; ++i) touch(InputKind::PointerMove, rest + Vec2(0, length * float(i) / 10));
        // Holds the full pull for some frames, since the release goes by what was held a little
        // earlier.
        run(15);
        touch(InputKind::PointerUp, rest + Vec2(0, length));
    }
};

}

TEST_F(TouchedLane, IsPlayedIntoTheCupByAFinger) {
    constexpr int mostShots = 8;
    float length = 120;
    while (shots < mostShots && ball->ballState != Ball::BallStates::BALLSTATE_SUNK) {
        state->onEnterState();
        run(60);
        const int before = shots;
        if (!before) {
            // The checkpoint lies about 22 degrees to the left and the cup 35 to the right, so a
            // view towards the checkpoint misses by some 57.
            EXPECT_GT(std::abs(missed()), 30);
            turnByPulling();
            EXPECT_LT(std::abs(missed()), 20);
            EXPECT_EQ(shots, 0);
        }
        turnBySwiping();
        EXPECT_LT(std::abs(missed()), 1);
        // A swipe may turn the view but must not play the ball.
        EXPECT_EQ(shots, before);
        const float far = glm::distance(ball->position(), cup);
        pull(length);
        ASSERT_EQ(shots, before + 1);
        for (int i = 0; i < 2500 && ball->isBallInMotion(); ++i) world.frame();
        // From 12.2 away, a ball that still lies more than 8.5 from the cup makes the next pull 40
        // pixels longer.
        if (glm::distance(ball->position(), cup) > far * 0.7f) length += 40;  // too short
    }
    EXPECT_EQ(ball->ballState, Ball::BallStates::BALLSTATE_SUNK) << ball->position().x << " " << ball->position().z;
}
