#include <gtest/gtest.h>

#include "../play/PracticeRound.h"
#include "play/modes/RemoteShotManager.h"
#include "play/states/AimSwingState.h"

using namespace Game;

// Of five shots by players who do not exist, as many are seen as there are ghosts; they go with the hole.
TEST(SimulatedShots, FlyBesideThePlayersOwn) {
    PracticeRound round;
    auto& ghosts = round.managers.add<RemoteShotManager>();
    round.open("whisper", 1, 4);
    ASSERT_TRUE(round.runUntil([&] { return round.inState<AimSwingState>() != nullptr; }));
    auto flying = [&] {
        int count = 0;
        for (const char* who : {"-1001", "-1002", "-1003", "-1004", "-1005"})
            if (auto* ghost = ghosts.getRemotePlayer(who)) count += ghost->golfer->ball->isBallInMotion();
        return count;
    };
    round.mode()->debug_simulateRemoteShots();
    EXPECT_TRUE(round.runUntil([&] { return flying() > 0; }, 10));
    EXPECT_LE(flying(), 3);
    EXPECT_TRUE(round.runUntil([&] { return flying() == 0; }, 40));
    round.leave();
    round.run(0.5);
    EXPECT_TRUE(round.world.findAll<Golfer>(true).empty());
}
