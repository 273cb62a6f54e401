#include <gtest/gtest.h>

#include "core/text/Translation.h"
#include "play/TouchedRound.h"
#include "play/states/PreAimState.h"

namespace Game {

TEST(ShotMessage, SaysWhatTheBallWouldScoreOrHowFarItIs) {
    TouchedRound round;
    round.world.part<Translation>().translate = [](std::string_view, std::string_view key, const Replacements& values) {
        return std::string(key) + (values.empty() ? "" : " " + values.front().second);
    };
    ASSERT_TRUE(round.enter(par5));
    auto& mode = *round.mode();
    PreAimState* state = nullptr;
    for (auto& each : GameStateManager::instance()->getGameStates())
        if (auto* found = dynamic_cast<PreAimState*>(each.get())) state = found;
    ASSERT_TRUE(state);
    const Vec3 cup = mode.getGolfer()->ball->holePosition, tee = mode.getGolfer()->ball->position(),
               back = normalized(Vec3(tee.x - cup.x, 0, tee.z - cup.z));
    using Type = PreShotMessage::MessageType;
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
        const PreShotMessage& message = state->preShotMessage();
        EXPECT_EQ(message.messageType, type) << feet;
        EXPECT_TRUE(message.message.starts_with(text)) << message.message;
    }
}

}
