/*
 * Checks how GameStateManager enters, leaves and cancels states, and when a state's done event
 * gets through. SampleState logs the hooks it receives and can raise the event from inside its own
 * entry or exit, while the fixture counts what arrives through the shared GameState::events().
 */
#include "play/states/GameState.h"

#include <gmock/gmock.h>

#include "core/CoreFixture.h"

using namespace Game;
using testing::ElementsAre;

namespace {

struct SampleState : GameState {
    int loads = 0;
    bool finishesAtOnce = false, finishesWhileLeft = false;
    std::vector<std::string> steps;

    void load() override { ++loads; }
    void onEnterState() override {
        GameState::onEnterState();
        steps.push_back("enter");
        if (finishesAtOnce) raiseDoneEvent();
    }
    void onExitState() override {
        // Reporting stops first, so the event raised on the next line, while the state is being
        // left, reaches nobody.
        stopReporting();
        if (finishesWhileLeft) raiseDoneEvent();  // as a message does that is ended early
        steps.push_back("exit");
        GameState::onExitState();
    }
    void onCancelState() override {
        steps.push_back("cancel");
        GameState::onCancelState();
    }
};

struct GameStateManagerTest : CoreFixture {
    GameStateManager& manager = Node::create("states").add<GameStateManager>();
    SampleState& aim = manager.createGameState<SampleState>(nullptr);
    SampleState& flight = manager.createGameState<SampleState>(nullptr);
    int done = 0;
    GameStateManagerTest() {
        GameState::events().done.subscribe(&manager, [this](GameState&) { ++done; });
    }
};

}

TEST_F(GameStateManagerTest, AnEntryIsDoneOnceAndOnlyWhileItLasts) {
    aim.raiseDoneEvent();
    EXPECT_EQ(done, 0) << "never entered";
    manager.setGameState(aim);
    EXPECT_FALSE(aim.isComplete());
    aim.raiseDoneEvent();
    aim.raiseDoneEvent();
    EXPECT_EQ(done, 1);
    aim.finishesWhileLeft = true;
    // Setting the state that is already current leaves it and enters it anew. Hence the two pairs
    // of steps expected below, though load() ran once.
    manager.setGameState(aim);
    manager.setGameState(flight);
    // Cancelling runs onCancelState() in place of onExitState(), and it clears the previous state,
    // too, though aim had come before flight.
    manager.cancelCurrentGameState();
    flight.raiseDoneEvent();
    EXPECT_EQ(done, 1) << "left or cancelled";
    EXPECT_EQ(aim.loads, 1);
    EXPECT_THAT(aim.steps, ElementsAre("enter", "exit", "enter", "exit"));
    EXPECT_THAT(flight.steps, ElementsAre("enter", "cancel"));
    EXPECT_EQ(manager.getPreviousState(), nullptr);
}

// The mode enters the next state inside the finishing one's own entry.
TEST_F(GameStateManagerTest, ADoneHandlerMaySwitchAtOnce) {
    // This runs inside aim's onEnterState(), before setGameState(aim) has returned. The outer call
    // must not put aim back as the current state when it goes on.
    GameState::events().done.subscribe(&flight, [&](GameState& state) {
        if (&state == &aim) manager.setGameState(flight);
    });
    aim.finishesAtOnce = true;
    manager.setGameState(aim);
    EXPECT_EQ(manager.getCurrentState(), &flight);
    EXPECT_EQ(manager.getPreviousState(), &aim);
    EXPECT_TRUE(flight.isEnabled());
    EXPECT_FALSE(aim.isEnabled());
}
