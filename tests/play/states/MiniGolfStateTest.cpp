/*
 * Drives MiniGolfState with simulated touches and checks the shot that comes out and the turning
 * of the camera. The fixture supplies the simulation, the cameras and a Lane that hands out golfer
 * and checkpoint, then sets the state up and enters it. The tests drag from the ball's resting
 * place with pull() and end the touch themselves, which takes the shot or drops it.
 */
#include "play/states/MiniGolfState.h"

#include "physics/shots/ShotDefault.h"
#include "physics/simulation/SimulationManager.h"
#include "play/modes/GameModeApis.h"
#include "play/ui/SwingFixture.h"

using namespace Game;
using engine::InputKind;
using engine::Node;

namespace {

// A lane with a ball and the next checkpoint straight ahead.
struct Lane : engine::Component, IContainsGolfer, IMiniGolfCheckpoints {
    Golfer* golfer = nullptr;
    Node& checkpoint = Node::create("checkpoint");

    Golfer* getGolfer() const override { return golfer; }
    Node* getFirstCheckpoint() const override { return &checkpoint; }
};

struct MiniGolfStateTest : SwingFixture {
    engine::Object listener;
    Lane& lane = root.add<Lane>();
    MiniGolfState& state = Node::create("states").add<MiniGolfState>();
    ShotSetupDataModel& setup = *golfer.shotSetupData;
    int shots = 0;
    Vec2 rest{0};

    MiniGolfStateTest() {
        managers.add<SimulationManager>();
        engine::Blueprint::load(world, "GolfAssets/Camera/CMMainCamera")->instantiate();
        managers.add<GolfCameraManager>();
        lane.golfer = &golfer;
        lane.checkpoint.setPosition({0, 0, 20});
        state.objectData = lane;
        state.setup();
        world.find<MiniGolfUI>()->loadState = UIView::LoadState::DONE_LOADING;
        GameState::events().done.subscribe(&listener, [this](GameState&) { ++shots; });
        enter();
    }
    void enter() {
        // A push of 3 and a direction to the right are there to be overwritten: the first test
        // expects no push and a straight line after the shot.
        setup.playerParameters.pushPull = 3;
        setup.shot = std::make_shared<ShotDefault>(right);
        state.onEnterState();
        run(0.5);
        rest = middle(*engine::Element::of(world.find<MiniGolfUI>()->node().child("meter/ball")));
    }
    // The finger stays down after the hold, so the caller has to end the touch with a PointerUp or
    // a PointerCancel.
    void pull(Vec2 way, double hold = 0.3) {
        drag(rest, rest + way, 10);
        run(hold);
    }
    Vec3 view() { return GolfCameraManager::instance()->CurrentCameraTransform()->forward(); }
};

}

TEST_F(MiniGolfStateTest, ABallPulledBackRollsStraightAndAsHardAsItWasPulled) {
    // Power grows with the length of the pull up to a limit: 170 gives half, 470 gives all, and
    // 700 gives no more than that.
    const struct { float pull, power; } cases[] = {{170, 0.5f}, {470, 1}, {700, 1}};
    for (auto& [length, power] : cases) {
        const int before = shots;
        pull({0, length});
        // For a pull of 170 the finger ends at (60, 80) from the ball, yet half the power and a
        // straight line are still expected.
        touch(InputKind::PointerMove, rest + Vec2(60, length - 90));  // a finger that jerks as it lifts
        touch(InputKind::PointerUp, rest + Vec2(60, length - 90));
        EXPECT_EQ(shots, before + 1);
        EXPECT_NEAR(setup.playerParameters.power, power, 0.01f) << length;
        EXPECT_EQ(setup.playerParameters.pushPull, 0);
        const Vec3 way = static_cast<ShotDefault&>(*setup.shot).GetActualDirection();
        EXPECT_NEAR(way.x / way.z, 0, 0.02f);
        EXPECT_NEAR(way.y, 0, 0.001f);
        state.onExitState();
        enter();
    }
    // So short a pull launches nothing, and the count stays at the three shots of the cases above.
    pull({0, 40});
    touch(InputKind::PointerUp, rest);
    EXPECT_EQ(shots, int(std::size(cases))) << "hardly pulled";
}

TEST_F(MiniGolfStateTest, PullingPastTheLimitOrSwipingBesideTheBallTurnsTheView) {
    EXPECT_NEAR(view().x, 0, 0.001f);
    pull({300, 20}, 0.5);  // to the right, so the ball would roll to the left
    const float turned = view().x;
    EXPECT_LT(turned, -0.3f);
    // A cancelled touch launches nothing, and the view must keep the turn that the pull gave it.
    touch(InputKind::PointerCancel, rest);
    run(0.5);
    EXPECT_NEAR(view().x, turned, 0.001f) << "stays";
    swipe({900, 300}, {300, 300}, 10);
    EXPECT_GT(view().x, turned + 0.1f);
    EXPECT_EQ(shots, 0);
}
