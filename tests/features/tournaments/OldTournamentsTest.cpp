#include "PassTime.h"
#include "RoundClient.h"
#include "engine/files/Database.h"
#include "server/OwnServer.h"

using namespace Game;

// Their tables would fill the state. A document keeps the latest twenty entries, by which a player can open them.
TEST(OldTournaments, LeaveTheStateWhenNobodyCanOpenThemAnyMore) {
    constexpr int days = 40;
    World shelf;
    const Folder state = shelf.part<DataFolder>().inside("state");
    std::set<std::string> played;
    {
        OwnServer own({}, state);
        RoundClient ada("Ada", {.server = &*own, .frameTime = 0.1f});
        for (int day = 0; day < days; ++day) {
            if (const auto tournament = ada.running(); tournament && !played.contains(tournament->id)) {
                ada.asServer(
                    [](ServerCall& call) { call.player.change<User>().globalProgress->virtualCoins = 100'000; });
                ASSERT_EQ(ada.play(tournament->id), "") << ada.report();
                played.insert(tournament->id);
            }
            passTimeUntil(*ada.clock, ada.clock->utc() + 24h), ada.run(3);
        }
        const auto& completed = ada.user().tournamentUserData->completedEntries;
        ASSERT_EQ(completed.size(), 20u);
        const auto oldest = ada.table(completed.front().tournamentId);
        EXPECT_TRUE(std::ranges::count(oldest, ada.user().id, &TournamentLeaderboard::Entry::userId));
    }
    ASSERT_GT(played.size(), 25u);
    Database saved(state.at("state.sqlite"));
    for (const char* record : {"TournamentFinalTable", "TournamentPlayers"}) {
        const auto left = saved.run("SELECT record FROM records WHERE record LIKE ?", {std::string(record) + "/%"});
        EXPECT_GE(left.size(), 20u) << record;
        EXPECT_LE(left.size(), 22u) << record;
    }
}
