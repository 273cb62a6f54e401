/*
 * Plays a round on a server that keeps its state in a folder, lets the tournament grow old, then
 * starts a second server on the same folder to see the records go. The Instant taken from the
 * first client's clock carries the time over to the second server, which has no client here.
 */
#include "PassTime.h"
#include "RoundClient.h"
#include "engine/files/Database.h"
#include "server/OwnServer.h"

using namespace Game;

// Their tables would fill the state. A player opens them by the entries in their document, and others for some days.
TEST(OldTournaments, LeaveTheStateWhenNobodyCanOpenThemAnyMore) {
    World shelf;
    const Folder state = shelf.part<DataFolder>().inside("state");
    const auto kept = [&] {
        Database saved(state.at("state.sqlite"));
        return saved.run("SELECT record FROM records WHERE record LIKE 'TournamentFinalTable/%'").size() +
               saved.run("SELECT record FROM records WHERE record LIKE 'TournamentPlayers/%'").size();
    };
    // Both outlive the block below, whose end closes the first server before its database is read.
    Instant now{};
    std::string adas;
    {
        OwnServer own({}, state);
        RoundClient ada("Ada", {.server = &*own, .frameTime = 0.1f});
        adas = ada.user().id;
        const std::string id = ada.running()->id;
        ASSERT_EQ(ada.play(id), "") << ada.report();
        for (Duration away : {480h, 25h}) passTimeUntil(*ada.clock, ada.clock->utc() + away), ada.run(3);
        const auto table = ada.table(id);
        EXPECT_TRUE(std::ranges::count(table, adas, &TournamentLeaderboard::Entry::userId));
        now = ada.clock->utc();
    }
    // The two queries are summed, so this counts tables and player lists together.
    EXPECT_EQ(kept(), 2u);
    {
        OwnServer own({}, state);
        own->step(now);
        EXPECT_FALSE(own->attempt("an end", [&] { own->removePlayer(own->player(adas)); }));
        for (Duration later : {61s, 62s}) own->step(now + later);
    }
    EXPECT_EQ(kept(), 0u);
}
