#include "play/states/PuttingState.h"

#include <gtest/gtest.h>

#include "play/TouchedRound.h"

namespace Game {

TEST(PuttingState, BeginnersPuttStraightWithinAWiderZone) {
    TouchedRound round;
    ASSERT_TRUE(round.enter(par3));
    const struct {
        int trophies;
        float zone;
    } cases[] = {{0, 0.2f},   {19, 0.2f},   {20, 0.13f},  {49, 0.13f}, {50, 0.08f},
                 {99, 0.08f}, {100, 0.04f}, {199, 0.04f}, {200, 0}};
    for (auto& [trophies, zone] : cases) {
        round.player->user->h2hUserData->getTourEntry(1).trophies = trophies;
        auto& state = GameStateManager::instance()->createGameState<PuttingState>(round.mode());
        EXPECT_FLOAT_EQ(state.getDeadZoneInfo(0, 0).width, zone) << trophies;
        EXPECT_FLOAT_EQ(state.getDeadZoneInfo(0, 0.1f).width, zone + 0.1f) << "the ball's own comes on top";
        EXPECT_EQ(state.getAdjustedAccuracyMod(zone), 0) << trophies;
        EXPECT_NEAR(state.getAdjustedAccuracyMod(-zone - 0.01f), -0.01f / (1 - zone), 1e-4f) << trophies;
        EXPECT_FLOAT_EQ(state.getAdjustedAccuracyMod(1), 1);
        state.setTutorialMode(true);
        EXPECT_FLOAT_EQ(state.getDeadZoneInfo(0, 0).width, 0.2f);
    }
}

// A finger jerks as it lifts: what counts is what it held a tenth of a second before.
TEST(PuttingState, APuttKeepsWhatTheFingerHeldBeforeItJerked) {
    auto putt = [](bool jerks) {
        TouchedRound round;
        EXPECT_TRUE(round.enter(par3));
        const Golfer& player = *round.mode()->getGolfer();
        const Vec3 cup = player.ball->holePosition, tee = player.ball->position();
        round.mode()->placeGolferAtPosition(cup + normalized(Vec3(tee.x - cup.x, 0, tee.z - cup.z)) * 12.0f);
        EXPECT_TRUE(round.runUntil([&] { return round.finger.canPutt(); }));
        round.finger.beforeLettingGo = [&] {
            for (int i = 1; i <= 4; ++i) {
                if (jerks) round.finger.touch(InputKind::PointerMove, round.finger.place() + Vec2(-9, -12) * float(i));
                round.finger.wait(1);
            }
        };
        round.finger.putt();
        round.runUntil([&] { return !round.rests.empty(); });
        return round.rests;
    };
    const auto held = putt(false);
    EXPECT_EQ(held.size(), 1u);
    EXPECT_EQ(putt(true), held);
}

}
