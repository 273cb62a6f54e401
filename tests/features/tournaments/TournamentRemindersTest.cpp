/*
 * Checks which reminders tournamentReminders() gives for a tournament under way. Each expectation
 * copies the entries as they then stand into the user's data and reads the reminders back as text.
 * The changes to entry, stages and schedule pile up, so their order matters.
 */
#include "TournamentWindowsFixture.h"
#include "features/tournaments/hub/TournamentMenu.h"

using namespace Game;

namespace {

struct TournamentReminders : TournamentWindowsFixture {
    TournamentReminders() { player->user->tournamentUserData = std::make_shared<TournamentUserData>(); }
    std::string list() {
        player->user->tournamentUserData->activeEntries = tournaments->player.activeEntries;
        std::string all;
        // Hours are rounded, so 4.9999 still reads as 5h.
        for (auto& each : tournamentReminders())
            all += each.type + " " + std::to_string(std::lround(toSeconds(each.when - TimeUtil::now()) / 3600)) + "h ";
        return all;
    }
};

}

TEST_F(TournamentReminders, TellWhoHasYetToPlayAndWhenItIsOver) {
    EXPECT_EQ(list(), "TOURNAMENT_COMPLETE 5h TOURNAMENT_STAGE_NO_SUBMIT 2h ");
    entry().stages[0].roundsCompleted = 1;
    EXPECT_EQ(list(), "TOURNAMENT_COMPLETE 5h ");
    const Instant now = TimeUtil::now();
    open->config->stages = {{now - 1h, now + 5h}, {now + 5h, now + 9h}};
    EXPECT_EQ(list(), "TOURNAMENT_COMPLETE 9h TOURNAMENT_STAGE_COMPLETE 5h ");
    // Out in stage 0, the player loses the reminder of its end at 5h but keeps the one at 9h.
    entry().eliminatedStageIndex = 0;
    EXPECT_EQ(list(), "TOURNAMENT_COMPLETE 9h ");
    tournaments->schedule.clear();
    EXPECT_EQ(list(), "");
}
