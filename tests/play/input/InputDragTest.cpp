/*
 * Checks when a drag begins, goes on and ends for the course below the interface. Touches are fed
 * into the input, and the fixture writes each of the three drag events into a story, in order,
 * which the tests compare. Whether a press may start a drag depends on blockingUI and on the
 * conditions delegate, and wasTakenAway() tells an interruption from a finger that was lifted.
 */
#include "play/input/InputDrag.h"

#include <gmock/gmock.h>

#include "ui/widgets/WidgetFixture.h"

using namespace Game;
using engine::InputKind;
using testing::ElementsAre;

namespace {

struct InputDragTest : WidgetFixture {
    InputDrag& drag = engine::Node::create("course").add<InputDrag>();
    std::vector<std::string> story;

    InputDragTest() {
        auto tell = [this](engine::Event<>& event, const char* what) {
            event.subscribe(&drag, [this, what] { story.emplace_back(what); });
        };
        tell(drag.onDragBeginEvent, "begin");
        tell(drag.onDragUpdatedEvent, "update");
        tell(drag.onDragEndEvent, "end");
        world.frame();
    }
};

}

// On a slow machine, and with a touchpad's tap.
TEST_F(InputDragTest, AClickWithinOneFrameCountsWhereAFingerMayBeAnywhere) {
    auto click = [this] {
        // Each click starts with an empty story, so the result holds only its own events.
        story.clear();
        for (InputKind kind : {InputKind::PointerDown, InputKind::PointerUp})
            world.part<engine::Input>().push({.kind = kind, .position = {300, 400}});
        world.frame(), world.frame();
        return story;
    };
    EXPECT_THAT(click(), ElementsAre()) << "it may have been a button's";
    drag.blockingUI = false;
    EXPECT_THAT(click(), ElementsAre("begin", "end"));
    // What the click itself opens is not closed by it.
    bool isOpen = false;
    // The condition allows a drag until the release has been heard, and forbids it from then on.
    // No drag may come of this click, neither a begin nor an end.
    drag.conditionsDelegate = [&] { return isOpen; };
    world.part<engine::Input>().happened.subscribe(
        &drag, [&](const engine::InputEvent& event) { isOpen |= event.kind == InputKind::PointerUp; });
    EXPECT_THAT(click(), ElementsAre());
}

TEST_F(InputDragTest, FollowsAFingerFromThePressToItsEnd) {
    touch(InputKind::PointerDown, {300, 400});
    EXPECT_THAT(story, ElementsAre("begin"));
    touch(InputKind::PointerMove, {300, 600});
    // Input counts y from the top and the drag counts it from the bottom: on a height of 1920, 600
    // becomes 1320.
    EXPECT_EQ(drag.getMousePosition(), engine::Vec2(300, 1320)) << "from the bottom left";
    world.frame();
    touch(InputKind::PointerUp, {300, 600});
    world.frame();
    EXPECT_THAT(story, ElementsAre("begin", "update", "update", "end"));
    EXPECT_FALSE(drag.wasTakenAway());
    EXPECT_EQ(drag.getMousePosition(), std::nullopt);
}

TEST_F(InputDragTest, OfTwoFingersTheFirstGoesOnCounting) {
    touch(InputKind::PointerDown, {300, 400}, 1);
    touch(InputKind::PointerDown, {900, 100}, 2);
    touch(InputKind::PointerMove, {310, 500}, 1);
    EXPECT_EQ(drag.getMousePosition(), engine::Vec2(310, 1420));
    // The second finger's release must not end the drag, which belongs to the first.
    touch(InputKind::PointerUp, {900, 100}, 2);
    EXPECT_TRUE(drag.isDragging());
    touch(InputKind::PointerUp, {310, 500}, 1);
    EXPECT_FALSE(drag.isDragging());
}

TEST_F(InputDragTest, AFingerOnTheInterfaceDragsNothingBelowIt) {
    const engine::Node& button = build("Node  at=fill\n  Face button  at=topLeft size=200,200\n");
    touch(InputKind::PointerDown, {100, 100});
    touch(InputKind::PointerMove, {150, 150});
    EXPECT_FALSE(drag.isDragging());
    drag.blockingUI = false;
    // The finger is still down at 150, 150, inside the button of 200 by 200. Once the rules allow
    // it the drag begins in the next frame, without a new press.
    drag.conditionsDelegate = [&] { return drag.isOverSceneNode(*button.child("button")); };
    world.frame();
    EXPECT_TRUE(drag.isDragging());
    // Now the finger is off the button and the delegate would refuse, but it decides only about
    // the beginning.
    touch(InputKind::PointerMove, {900, 900});
    EXPECT_TRUE(drag.isDragging()) << "wherever it goes from there";
}

// Code that shoots when a drag ends must not shoot now.
TEST_F(InputDragTest, TellsWhenNobodyLetGo) {
    const struct {
        const char* what;
        std::function<void()> happen;
    } interruptions[] = {
        {"another window", [&] { world.focus(false); }},
        {"a call", [&] { world.pause(true), world.pause(false); }},
        {"the device's own gesture",
         [&] {
             touch(InputKind::PointerCancel, {300, 500});
         }},
    };
    for (auto& [what, happen] : interruptions) {
        touch(InputKind::PointerDown, {300, 400});
        // Drops the "begin" of the press, so that what remains comes from the interruption.
        story.clear();
        happen();
        EXPECT_THAT(story, ElementsAre("end")) << what;
        EXPECT_TRUE(drag.wasTakenAway()) << what;
        // Lifts the finger in any case, so the next interruption starts with a fresh press.
        touch(InputKind::PointerUp, {300, 500});
        world.frame();
    }
}
