/*
 * Plays effects from the shared blueprint, and some built by hand, and checks that they leave
 * nothing behind: callbacks, texts, cameras and the dimmed picture. The fixture counts callbacks
 * in calls, which is compared after each way in which a play can end. Ends by time need run and
 * destruction needs a frame, while deActivate and a second activate are expected to act within the
 * call.
 */
#include <gtest/gtest.h>

#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Label.h"
#include "engine/picture/Camera.h"
#include "engine/picture/VirtualCamera.h"
#include "physics/course/CourseParts.h"
#include "presentation/effects/GenericPSEffect.h"
#include "presentation/rendering/GlobalRenderEffectsManager.h"

namespace Game {

namespace {

// The node must have a child named "Brain" that carries both a CameraBrain and a Camera, since the
// child is dereferenced without a test.
struct SampleBrain : Component, HoleCameraApi {
    void resetPreviousCamera() override {}
    Node* currentCamera() const override { return &node(); }
    Ball* ballInView() const override { return nullptr; }
    bool isInView(const Vec3&) const override { return true; }
    CameraBrain* brain() const override { return node().child("Brain")->get<CameraBrain>(); }
    Camera* brainsCamera() const override { return node().child("Brain")->get<Camera>(); }
};

struct GenericPSEffectTest : testing::Test {
    World world{{.clock = std::make_shared<ManualClock>(), .usesThreads = false}};
    World::Scope scope{world};
    Node& effects = Blueprint::load(world, "GolfAssets/Effects/Effects")->instantiate();
    int calls = 0;

    GenericPSEffect& effect(const char* name) { return *effects.child(name)->get<GenericPSEffect>(); }
    GenericPSEffect::Callback count() {
        return [this] { ++calls; };
    }
    void run(float seconds) {
        for (int i = 0; i < int(seconds * 60); ++i) world.frame();
    }
};

}

TEST_F(GenericPSEffectTest, WhoWaitsIsCalledOnceHoweverItEnds) {
    auto& par = effect("parEffectController");
    const float duration = par.effectDuration;
    par.activate(true, {}, {}, count());
    run(duration - 0.1f);
    EXPECT_EQ(calls, 0);
    run(0.2f);
    EXPECT_EQ(calls, 1) << "it is over";
    par.activate(true, {}, {}, count());
    // The second activate ends the play begun just before, whose callback brings the count from 1
    // to 2; its own callback is still open until deActivate makes it 3.
    par.activate(true, {}, {}, count());
    EXPECT_EQ(calls, 2) << "played anew";
    par.deActivate();
    // A second deActivate has nothing left to end, so the count must not move.
    par.deActivate();
    EXPECT_EQ(calls, 3) << "switched off";
    par.activate(true, {}, {}, count());
    par.node().destroy();
    world.frame();
    EXPECT_EQ(calls, 4) << "destroyed";
    // Running past the full duration would show a callback that a timer still held after the node
    // was gone.
    run(duration + 1);
    EXPECT_EQ(calls, 4);
}

TEST_F(GenericPSEffectTest, ItsWordsAreThoseOfThePlay) {
    auto& bogey = effect("bogeyEffectController");
    Node& words = *bogey.textCanvas;
    EXPECT_FALSE(words.isActive());
    Label& label = *words.findBelow<Label>(Inactive::Include);
    // Kept to check that deActivate gives the label back its own text, not that of the last play.
    const std::string own = label.text();
    bogey.activateWithText(GenericPSEffect::Words::shown, {}, Vec3(-1, 0, -1), count(), "+4");
    EXPECT_TRUE(words.isActive());
    EXPECT_NEAR(label.node().right().x, 1, 1e-4f) << "they can be read from whichever side the ball has come";
    EXPECT_EQ(label.text(), "+4");
    // Played while the first play is still on, so that one is called here and this one at
    // deActivate, which makes the two calls at the end. Without a text the label must be empty and
    // not keep "+4".
    bogey.activateWithText(GenericPSEffect::Words::none, {}, {}, count());
    EXPECT_EQ(label.text(), "");
    bogey.deActivate();
    EXPECT_FALSE(words.isActive());
    EXPECT_EQ(label.text(), own);
    EXPECT_EQ(calls, 2);
}

TEST_F(GenericPSEffectTest, CamerasOfSeveralEffectsGiveBackWhatTheFirstTook) {
    Node& place = Node::create("Game camera");
    Camera& own = place.add<Camera>();
    Node& output = Node::create("Brain", &place);
    // Starts switched off while the game's own camera is on. The effects swap the two, and the end
    // of the test expects the swap undone.
    output.add<Camera>().setEnabled(false);
    auto& brain = output.add<CameraBrain>();
    brain.blendTime = 2.5f;
    CourseParts::current().cameras = place.add<SampleBrain>();
    std::vector<GenericPSEffect*> played;
    for (int i = 0; i < 2; ++i) {
        Node& node = Node::create("Effect");
        Node::create("View", &node).add<VirtualCamera>();
        played.push_back(&node.add<GenericPSEffect>());
        // These nodes are not made from a blueprint, so the particle system has to be assigned by
        // hand.
        played.back()->main = node.add<ParticleSystem>();
    }
    played[0]->activate(true);
    played[1]->activate(true);
    EXPECT_EQ(brain.blendTime, 0.5f);
    EXPECT_FALSE(own.isEnabled());
    EXPECT_TRUE(output.get<Camera>()->isEnabled());
    // The second effect still plays, so the blend time must stay at 0.5. If each effect restored
    // what it found, the second would later bring back 0.5 instead of 2.5.
    played[0]->deActivate();
    EXPECT_EQ(brain.blendTime, 0.5f);
    played[1]->node().destroy();
    world.frame();
    EXPECT_EQ(brain.blendTime, 2.5f);
    EXPECT_TRUE(own.isEnabled());
    EXPECT_FALSE(output.get<Camera>()->isEnabled());
}

TEST_F(GenericPSEffectTest, AForgottenDimmerDoesNotLeaveThePictureDark) {
    auto& manager = Node::create("Managers").add<GlobalRenderEffectsManager>();
    auto shown = [&] { return world.part<Scenery>().shared.get<float>("_GlobalDim"); };
    // 1.7 is above the range and shows as 1. Nobody sets the value again, so it must hold at 9.8
    // seconds and be gone at 10.2.
    manager.setDimValue(1.7f);
    EXPECT_EQ(shown(), 1);
    run(9.8f);
    EXPECT_EQ(shown(), 1);
    run(0.4f);
    EXPECT_EQ(shown(), 0);

    auto& dimmer = Node::create("Effect").add<ScreenDimmer>();
    dimmer.Animation = Curve::through({{0, 0}, {0.5f, 1}, {1, 0}});
    dimmer.EffectTimeLength = 1;
    dimmer.play();
    // Half of the one-second curve is its peak of 1, which is expected in the shared value as
    // about 0.5. Destroying the dimmer there, in the middle of its play, must clear it.
    run(0.5f);
    EXPECT_NEAR(shown(), 0.5f, 0.05f);
    dimmer.node().destroy();
    world.frame();
    EXPECT_EQ(shown(), 0);
}

}
