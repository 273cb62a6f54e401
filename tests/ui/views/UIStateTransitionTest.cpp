/*
 * Plays state changes and visibility calls by hand and checks what comes of them, in order and in
 * number. Consumer writes the calls it gets from the transition into story and keeps the exit
 * promise, so the test decides when and how an exit ends. The second test counts the events of a
 * NewVisibilityManager while run moves the clock.
 */
#include "ui/views/UIStateTransition.h"

#include "ui/repertoire/ShowAndDismiss.h"
#include "ui/widgets/WidgetFixture.h"

using namespace Game;

namespace {

enum class Look { start, A, B };

struct Consumer final : IUIStateTransition<Look> {
    std::vector<std::string> story;
    std::optional<Promise<>> exit;
    bool isQuick = false;
    UIStateTransition<Look> transition{*this};

    void exitState(Look current, Look next, Promise<> exitPromise) override {
        story.push_back("exit " + std::string(enumText(current)) + " to " + std::string(enumText(next)));
        // A quick exit is over before exitState returns, so the transition has to cope with a
        // promise settled inside its own call.
        if (isQuick) exitPromise.resolve();
        exit = exitPromise;
    }
    void enterState(Look state) override { story.push_back("enter " + std::string(enumText(state))); }
    void cleanupStateTransition() override { story.push_back("cleanup"); }
};

}

TEST(UIStateTransition, ANewerChangeCutsTheRunningOneShort) {
    World world;
    World::Scope scope(world);
    Consumer consumer;
    consumer.transition.setState(Look::A);
    consumer.transition.setState(Look::start);  // still the present one
    consumer.transition.setState(Look::A);
    consumer.transition.setState(Look::B);
    consumer.exit->resolve();
    // The cut change still enters A, after a cleanup, before A is left for B; neither the call
    // with start nor the repeated A adds an exit.
    EXPECT_EQ(consumer.story,
              (std::vector<std::string>{"exit start to A", "cleanup", "enter A", "exit A to B", "enter B"}));
    EXPECT_FALSE(consumer.transition.stateDirty);

    consumer.story.clear();
    consumer.isQuick = true;
    consumer.transition.setState(Look::A);
    EXPECT_EQ(consumer.transition.currentState, Look::A);
    EXPECT_FALSE(consumer.transition.stateDirty);
    consumer.isQuick = false;
    consumer.transition.setState(Look::B);
    // A failed exit does not stop the change: B is entered all the same, after a cleanup.
    consumer.exit->reject(std::runtime_error("no way out"));
    EXPECT_EQ(consumer.story,
              (std::vector<std::string>{"exit B to A", "enter A", "exit A to B", "cleanup", "enter B"}));
}

TEST_F(WidgetFixture, CanvasesGoLaterThanCameras) {
    Node& node = Node::create("Managed", &root);
    Camera& camera = Node::create("Camera").add<Camera>();
    auto& manager = node.add<NewVisibilityManager>();
    manager.disableCanvasesWhenOff = {&canvas};
    manager.disableCamerasWhenOff = {&camera};
    int shown = 0, hidden = 0;
    manager.events.onShow.subscribe(&manager, [&] { ++shown; });
    manager.events.onHidden.subscribe(&manager, [&] { ++hidden; });
    manager.IncrementVisible(), manager.IncrementVisible(), manager.DecrementVisible();
    EXPECT_EQ(hidden, 0);
    manager.DecrementVisible();
    EXPECT_FALSE(camera.isEnabled());
    run(2);
    manager.IncrementVisible();
    run(3);
    EXPECT_TRUE(canvas.isEnabled());
    manager.DecrementVisible(), manager.DecrementVisible();
    EXPECT_EQ(manager.getVisible(), 0);
    // Of four decrements the first, from 2 to 1, is silent; the last finds the count at 0, leaves
    // it there and still tells onHidden, which makes 3.
    EXPECT_EQ(hidden, 3);
    EXPECT_EQ(shown, 3);
    // The canvas outlasts run(5) at scale 0, so its delay counts scaled time.
    world.time.scale = 0;
    run(5);
    EXPECT_TRUE(canvas.isEnabled());
    world.time.scale = 1;
    run(2.6);
    EXPECT_FALSE(canvas.isEnabled());
}
