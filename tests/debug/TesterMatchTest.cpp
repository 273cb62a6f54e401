/*
 * Plays two matches against the computer golfer and sends it one debug command in each. The first
 * must end with the opponent as winner, the second must take the opponent unusually long.
 */
#include "../features/h2h/MatchClient.h"
#include "debug/DebugServiceApi.h"

using namespace Game;

// The computer golfer of a running match wins, or plays slowly, when a tester says so.
TEST(DebugService, SteersTheComputerGolfer) {
    MatchClient ada("Ada");
    // Granted on the server's side before the first command is sent.
    ada.asServer([](ServerCall& call) { call.player.change<User>().permissions.insert(UserPermission::SUPERUSER); });
    auto* const commands = ada.speaks([] { return &getService<DebugServiceApi>(); });
    auto meet = [&] {
        const auto joined = ada.join();
        return playUntil({&ada}, [&] { return joined.isResolved() && ada.isPlaying(); });
    };
    ASSERT_TRUE(meet()) << ada.report();
    const std::string first = ada.session()->matchInfo->id;
    const auto isTold = ada.speaks([&] { return commands->toggleH2HDebugForceCpuHoleOut(first); });
    ASSERT_TRUE(playUntil({&ada}, [&] { return ada.end().has_value(); })) << ada.report();
    EXPECT_TRUE(isTold.isResolved());
    EXPECT_EQ(ada.end()->winner, ada.session()->opponentUserId);
    ada.run(2);

    ASSERT_TRUE(meet()) << ada.report();
    const std::string second = ada.session()->matchInfo->id, opponent = ada.session()->opponentUserId;
    const auto isSlow = ada.speaks([&] { return commands->toggleH2HDebugCpuSlowPlay(second); });
    const double before = ada.world.time.real;
    // Emptied so that only an entry made after the command ends the wait; one from the opponent's
    // earlier play would end it at once.
    ada.seen.clear();
    ASSERT_TRUE(playUntil({&ada}, [&] { return std::ranges::count(ada.seen, opponent + " 0.0") > 0; }));
    EXPECT_TRUE(isSlow.isResolved() && isSlow.value());
    EXPECT_GT(ada.world.time.real - before, 30) << "usually within 15 seconds";

    // An id that belongs to no running match must be refused and not silently accepted.
    const auto nobodys = ada.speaks([&] { return commands->toggleH2HDebugCpuSlowPlay("h2h-77"); });
    ada.run(1);
    EXPECT_TRUE(nobodys.isRejected());
}
