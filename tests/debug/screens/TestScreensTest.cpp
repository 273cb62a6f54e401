/*
 * Opens debug screens from their blueprints, drives them as a player would and checks what they
 * show. `open` loads a view into the Popups layer and lets time pass until its promise has
 * settled. The screen tests end with `expectNothingStays`, which checks that the layer and the
 * input are free again. The camera and pin tests load no view: they put components on nodes of
 * their own and step the world or call `lateUpdate` themselves.
 */
#include "../../ui/views/ViewFixture.h"
#include "core/tasks/TaskManager.h"
#include "debug/screens/TestScreens.h"
#include "debug/tuner/PhysicsTunerHole.h"
#include "engine/physics/ColliderComponents.h"

using namespace Game;

namespace {

struct TestScreens : ViewFixture {
    AutoPromiseTimer& timer = managers.add<AutoPromiseTimer>();
    UILayer& popups = *ui.getUILayer(LayerType::Popups);

    // The cast to a reference throws std::bad_cast when the view is of another class, so a test
    // stops here instead of going on with the wrong screen.
    template <class T>
    T& open(const std::string& path, double seconds) {
        const ViewPromise opened = ui.loadViewIntoLayer("Blueprints/" + path, LayerType::Popups);
        run(seconds);
        EXPECT_TRUE(opened.isResolved()) << path;
        return dynamic_cast<T&>(*opened.value());
    }
    std::string textOf(const UIView& view, std::string_view name) {
        for (Label* label : view.node().findAllBelow<Label>(Inactive::Include))
            if (label->name() == name) return label->text();
        return "no " + std::string(name);
    }
    std::string bottomView(const UIView& test) {
        for (UILayer* layer : test.node().findAllBelow<UILayer>())
            if (layer->name() == "Bottom") return layer->getCurrentView() ? layer->getCurrentView()->name() : "nothing";
        return "no layer";
    }
    // The Ref is taken before the dismissal because it can tell afterwards that the screen is
    // gone. The plain reference may dangle by then, so this has to be the last step of a test.
    void expectNothingStays(UIScreen& screen) {
        const Ref<UIScreen> left = screen;
        screen.dismiss();
        run(2);
        EXPECT_FALSE(left);
        EXPECT_FALSE(popups.getCurrentView());
        EXPECT_FALSE(input.isLocked());
    }
};

}

TEST_F(TestScreens, ViewsThatFailAreToldAndFollowedByTheirStandIn) {
    auto& test = open<UIUnitTestController>("Screens/UIUnitTest/UIUnitTest", 1);
    test.onNextTest();
    run(3.5);
    EXPECT_EQ(textOf(test, "logFieldTop"), "<color=#FF0000>Top View Failed: Failed To Load</color>");
    test.onNextTest();
    run(3);
    EXPECT_EQ(textOf(test, "logFieldBottom"), "Bottom View Loaded Successfully");
    EXPECT_EQ(textOf(test, "logFieldTop"), "Top View Loaded Successfully");
    EXPECT_EQ(textOf(test, "messageField"), "Top Test Screen 3 Fallback");
    // The answer is there without running a frame: a number with no setup is told within the call
    // itself.
    test.onNextTest();
    EXPECT_EQ(textOf(test, "logFieldTop"), "No Test Setup For 3");
    EXPECT_EQ(textOf(test, "logFieldBottom"), "No Test Setup For 3");
    // Read before the back button, since the view below changes while time runs.
    const std::string before = bottomView(test);
    EXPECT_TRUE(test.onBackButton().isResolved());
    run(3);
    EXPECT_EQ(before, "bottomView1");
    EXPECT_EQ(bottomView(test), "bottomView2");
    expectNothingStays(test);
}

TEST_F(TestScreens, TheLateOneComesWithItsData) {
    // Not through `open`, which expects a resolved promise: this view stays pending until its data
    // comes.
    const ViewPromise late = ui.loadViewIntoLayer("Blueprints/Screens/UIUnitTest/TestScreen", LayerType::Popups);
    run(2);
    EXPECT_TRUE(late.isPending());
    auto* screen = interface.findBelow<TestScreenController>(Inactive::Include);
    ASSERT_TRUE(screen);
    const auto data = std::make_shared<TestScreenController::SomeData>();
    screen->dataUpdatedHandler(data);
    run(2);
    EXPECT_TRUE(late.isResolved());
    // Four seconds have passed by now, two before the data and two after it, and the data handed
    // over is still the same object.
    EXPECT_EQ(screen->data(), data) << "what comes after three seconds is for who has nothing";
    EXPECT_EQ(screen->node().localScale(), Vec3(1));
    expectNothingStays(*screen);
}

TEST_F(TestScreens, WhatIsWrittenShowsInEachTypeface) {
    auto& emoji = open<TestEmojiController>("Modals/Debug/TestEmoji", 1);
    emoji.node().findBelow<TextField>()->setText("松 <b>");
    int lines = 0;
    for (Label* label : emoji.node().findAllBelow<Label>()) lines += label->text() == "松 <b>";
    EXPECT_GE(lines, 4);
    expectNothingStays(emoji);
}

TEST_F(TestScreens, FingersLeadTheCameraWithinItsField) {
    Node& eye = Node::create("Eye");
    auto& camera = eye.add<engine::Camera>();
    auto& test = eye.add<PanZoomRotateTest>();
    world.frame();
    // The order counts, as each step starts from the field the last one left: huge steps stop at
    // 10 and at 100, then 20 leads from 100 to 80.
    for (const auto& [zoom, field] : {std::pair(1000.0f, 10.0f), {-1000.0f, 100.0f}, {20.0f, 80.0f}}) {
        test.input->zoomDelta = zoom;
        test.lateUpdate();
        EXPECT_EQ(camera.field, field);
    }
    test.input->panPosition = Vec3(3, 2, 1);
    test.input->rotationDelta = 90;
    test.lateUpdate();
    EXPECT_EQ(eye.position(), Vec3(3, 2, 1));
    // A turn by 90 degrees goes around the line of sight: forward stays, while up comes to lie
    // along x, to either side.
    EXPECT_NEAR(glm::length(eye.forward() - engine::forward), 0, 1e-5);
    EXPECT_NEAR(std::abs(eye.up().x), 1, 1e-5);
}

TEST_F(TestScreens, APinWithoutABoxGetsOne) {
    for (const bool hasBox : {false, true}) {
        Node& pin = Node::create("Pin");
        if (hasBox) pin.add<BoxCollider>();
        pin.add<PhysicsTunerHole>().pin = pin;
        world.frame();
        const Node* box = pin.child("CupBox");
        // A box is made exactly when the pin had no collider of its own.
        ASSERT_EQ(box == nullptr, hasBox);
        if (box) EXPECT_TRUE(box->get<BoxCollider>() && box->layerTitle() == "Cup" && box->localScale() == Vec3(3));
    }
}
