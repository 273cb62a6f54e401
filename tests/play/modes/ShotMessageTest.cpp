/*
 * Checks the message shown before a shot: what it says, what it does to a label borrowed from
 * elsewhere, and when it ends. The round enters a par 5 and picks out the mode's pre-aim state.
 * The tests then fill that state's message, through the mode or by hand, and set or cancel the
 * state through the state manager.
 */
#include <gtest/gtest.h>

#include "core/text/Translation.h"
#include "play/TouchedRound.h"
#include "play/states/MessageStates.h"

namespace Game {

namespace {

struct MessageRound : TouchedRound {
    PreAimState* state = nullptr;
    MessageRound() {
        EXPECT_TRUE(enter(par5));
        // Finds the state by its type. The pointer stays null if there is none, and the tests use
        // it without asking.
        for (auto& each : GameStateManager::instance()->getGameStates())
            if (auto* found = dynamic_cast<PreAimState*>(each.get())) state = found;
    }
};

}

TEST(ShotMessage, SaysWhatTheBallWouldScoreOrHowFarItIs) {
    MessageRound round;
    // Returns the key and the first inserted value instead of real text, so the expected strings
    // don't depend on a language.
    round.world.part<Translation>().translate = [](std::string_view, std::string_view key, const Replacements& values) {
        return std::string(key) + (values.empty() ? "" : " " + values.front().second);
    };
    auto& mode = *round.mode();
    // A level direction of length 1 from the cup towards the tee. Multiplied by the feet of a row,
    // it places the ball that far from the cup.
    const Vec3 cup = mode.getGolfer()->ball->holePosition, tee = mode.getGolfer()->ball->position(),
               back = normalized(Vec3(tee.x - cup.x, 0, tee.z - cup.z));
    using Type = PreShotMessage::MessageType;
    // The strokes are those already played, and the text names the result if the next one goes in:
    // 2 played on this par 5 makes 3, an eagle, and 6 makes 7, two over. From too far away, or
    // with a score too high to name, the distance is given instead.
    const struct {
        float feet;
        int strokes;
        Type type;
        const char* text;
    } cases[] = {{1200, 1, Type::determineMessage, "message.distance-to-hole "},
                 {300, 2, Type::determineMessage, "message.hole-out-result hole.result.eagle"},
                 {12, 3, Type::preDetermined, "message.putt-for-result hole.result.birdie"},
                 {12, 6, Type::preDetermined, "message.putt-for-result hole.result.over 2"},
                 {12, 20, Type::preDetermined, "message.distance-to-hole "}};
    for (auto& [feet, strokes, type, text] : cases) {
        mode.getGolfer()->ball->placeBallAtPosition(cup + back * feet);
        mode.determinePreAimStateMessage(strokes);
        const PreShotMessage& message = round.state->preShotMessage();
        EXPECT_EQ(message.messageType, type) << feet;
        EXPECT_TRUE(message.message.starts_with(text)) << message.message;
    }
}

TEST(ShotMessage, LeavesTheLabelOfAnotherWidgetAsItWas) {
    MessageRound round;
    auto& clock = Node::create("clock", &round.mode()->node()).add<Label>();
    for (double shown : {0.1, 0.7, 2.0}) {  // coming, there, and there
        round.state->preShotMessage().message = "Ready";
        round.state->preShotMessage().externalMessageField = clock;
        GameStateManager::instance()->setGameState(*round.state);
        round.run(shown);
        EXPECT_EQ(clock.text(), "Ready");
        // Cancelled at three stages of the message. Each time the label must be active, opaque and
        // at full size again a second later.
        GameStateManager::instance()->cancelCurrentGameState();
        round.run(1);
        EXPECT_TRUE(clock.node().isActive());
        EXPECT_EQ(clock.alpha(), 1) << shown;
        EXPECT_EQ(clock.node().localScale(), Vec3(1)) << shown;
    }
}

TEST(ShotMessage, OfAnEarlierEntryEndsNoLaterOne) {
    MessageRound round;
    int done = 0;
    // Adds 1 when this state is done and 0 for other states.
    GameState::events().done.subscribe(&round.managers, [&](GameState& state) { done += &state == round.state; });
    round.state->preShotMessage().message = "Ready";
    GameStateManager::instance()->setGameState(*round.state);
    round.run(1);
    EXPECT_EQ(done, 0);
    // Entered again before the first message has ended. If the first entry's ending still counted,
    // more than one would be seen in the 6 s below.
    GameStateManager::instance()->setGameState(*round.state);
    round.run(6);
    EXPECT_EQ(done, 1);
}
}
