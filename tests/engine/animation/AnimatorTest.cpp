/*
 * Plays an animator written as blueprint text, with a manual clock, and checks states, blended
 * values and what behaviours are told. A test sets parameters, runs frames and then reads the
 * nodes that the states change. The two blueprints are written into a data folder that the tested
 * world reads as its content.
 */
#include "engine/animation/Animator.h"

#include <gtest/gtest.h>

#include "engine/blueprint/Blueprint.h"
#include "engine/files/Folder.h"
#include "engine/interface/Group.h"

using namespace engine;

namespace {

// Keeps entries and exits in one string, so that a single comparison checks both their number and
// their order.
struct Notes : AnimatorBehaviour {
    std::string told;
    void stateEntered(Animator& animator) override { told += "+" + animator.state(); }
    void stateLeft(Animator&) override { told += "-"; }
    static void describe(Fields<Notes>& f) { f.inherit<AnimatorBehaviour>(); }
};
const ComponentClass<Notes> notes("AnimatorNotes");

// `on` leads between hidden and shown in half a second. The move to perfect needs both conditions,
// shot at 3 and the trigger, and perfect ends by itself after a second. The notes belong to shown
// alone.
constexpr const char* meter = R"(Node
  + CanvasGroup
  + Animator  start=hidden
    moves  to=hidden when=!on over=0.5 ease=linear
    moves  from=hidden to=shown when=on over=0.5 ease=linear
    moves  from=shown to=perfect when=shot=3,refresh
    moves  from=perfect to=shown after=1
    weights  element=needle state=right by=angle
  + AnimatorNotes  state=shown
  state hidden  alpha=0 marks.active=false
  state shown
  state perfect  marks.scale=2
  Node marks
  Node needle  rotation=0,0,50
    state right  rotation=0,0,-50
)";

struct AnimatorTest : testing::Test {
    World outer;
    // The members depend on each other in this order: the outer world gives the folder, and the
    // folder is the content of the world under test.
    Folder folder = outer.part<DataFolder>();
    World world{{.clock = std::make_shared<ManualClock>(), .contentFolders = {folder.at("")}}};
    World::Scope scope{world};
    Node* root = nullptr;

    void SetUp() override {
        folder.write("blueprints/Blueprints/Meter.blueprint", meter);
        root = &Blueprint::load(world, "Meter")->instantiate();
    }
    // Sixty frames make a second, and the half rounds to the nearest frame: 0.25 gives 15 frames,
    // 0.02 gives one.
    void run(float seconds) {
        for (int i = 0; i < int(seconds * 60 + 0.5f); ++i) world.frame();
    }
};

}

TEST_F(AnimatorTest, ParametersLeadFromStateToState) {
    Animator& animator = *root->get<Animator>();
    auto alpha = [&] { return root->get<CanvasGroup>()->alpha(); };
    Node& marks = *root->child("marks");
    EXPECT_EQ(alpha(), 0);
    EXPECT_FALSE(marks.isActive());

    animator.setBool(parameterId("on"), true);
    run(0.25f);
    EXPECT_TRUE(marks.isActive());  // at once, and off only at the end
    EXPECT_NEAR(alpha(), 0.5f, 0.05f);
    animator.setBool(parameterId("on"), false);  // turns back from where it is
    run(0.25f);
    EXPECT_NEAR(alpha(), 0.25f, 0.05f);
    EXPECT_TRUE(marks.isActive());
    // The way back takes its full half second from the turn: 0.25 and 0.3 seconds are together
    // just past it.
    run(0.3f);
    EXPECT_EQ(alpha(), 0);
    EXPECT_FALSE(marks.isActive());

    animator.setBool(parameterId("on"), true), run(0.6f);
    animator.setInteger(parameterId("shot"), 3), run(0.1f);
    // The number alone does not move it; the trigger is still missing.
    EXPECT_EQ(animator.state(), "shown");
    animator.setTrigger(parameterId("refresh")), run(0.1f);
    EXPECT_EQ(animator.state(), "perfect");
    EXPECT_EQ(marks.localScale(), Vec3(2));
    run(1);
    EXPECT_EQ(animator.state(), "shown");  // the trigger was used up
    EXPECT_EQ(marks.localScale(), Vec3(1));
    // Entered three times: at first, after turning back, and on the return from perfect. The two
    // exits stand between them.
    EXPECT_EQ(root->get<Notes>()->told, "+shown-+shown-+shown");
}

TEST_F(AnimatorTest, AWeightFollowsItsParameter) {
    Node& needle = *root->child("needle");
    // Folds the angle into -180 to 180, so that 310 reads as -50.
    auto angle = [&] { return std::remainder(needle.localAngles().z, 360.0f); };
    // The share blends from 50 towards -50: a quarter gives 50 - 0.25 * 100 = 25.
    for (auto [share, expected] : {std::pair{0.0f, 50.0f}, {0.5f, 0.0f}, {1.0f, -50.0f}, {0.25f, 25.0f}}) {
        root->get<Animator>()->setFloat(parameterId("angle"), share);
        run(0.02f);
        EXPECT_NEAR(angle(), expected, 0.01f);
    }
}

TEST_F(AnimatorTest, SwitchedOffItBeginsAnewUnlessItKeepsItsState) {
    Animator& animator = *root->get<Animator>();
    animator.setBool(parameterId("on"), true), run(1);
    for (bool keeps : {true, false}) {
        animator.keepsState = keeps;
        animator.setEnabled(false), animator.setEnabled(true), run(1);
        // Still hidden after a whole second, so `on` was forgotten too; otherwise the half-second
        // move would have led back to shown.
        EXPECT_EQ(animator.state(), keeps ? "shown" : "hidden");
    }
}

TEST_F(AnimatorTest, ItsOwnElementBeginsInItsStateEachTimeAlsoWithoutMoves) {
    folder.write("blueprints/Blueprints/Sky.blueprint", R"(Node
  + Animator  start=calm
    moves  element=vane to=strong when=wind
  state calm
  state windy
  Node vane
    state strong  rotation=0,0,-90
)");
    Node& sky = Blueprint::load(world, "Sky")->instantiate();
    Animator& animator = *sky.get<Animator>();
    // The first round leaves it in windy, so calm in the second round comes from switching it off
    // and on.
    for (int time = 0; time < 2; ++time) {
        EXPECT_EQ(animator.state(), "calm");
        animator.play("windy");
        EXPECT_EQ(animator.state(), "windy");
        animator.setEnabled(false), animator.setEnabled(true);
    }
}
