/*
 * Compares the progress of active tasks before and after whole evenings of play with what the
 * player has done in them. The link is set to break after each hole, so a message that is sent
 * again and counted twice would show as too much progress.
 */
#include "Evenings.h"
#include "engine/log/Log.h"
#include "features/minigames/MiniGamesUserData.h"
#include "features/progression/AchievementUserData.h"
#include "features/progression/Deeds.h"

using namespace Game;

// Tasks count what somebody has really played in each mode, also while the link breaks after each hole.
TEST(Missions, CountWhatWasPlayedOnce) {
    engine::LogCapture quiet;
    constexpr int untilSeasonsAreOpen = 2;
    Evenings evenings(allFingers[1], 9);
    MonthPlayer& player = evenings.player;
    for (int i = 0; i < untilSeasonsAreOpen; ++i) evenings.play();
    // This is heard from here on, so the first evenings run with an unbroken link.
    player.server.hear<HolePlayed>(
        [&](ServerCall&, const HolePlayed&) { player.link->weather().messagesUntilCut = 4; });
    int seen = 0;
    for (int evening = 0; evening < 3 && !HasFailure(); ++evening) {
        // Progress adds up over evenings, so each one is measured from where it began.
        const auto before = player.user().achievements->activeAchievements;
        const int shots = player.user().luckyShotUserData->shotsTaken;
        const auto& day = evenings.play();
        const std::map<std::string, int> played{{"H2HMatchesPlayed", day.played},
                                                {"H2HWins", day.won},
                                                {"LuckyShots", player.user().luckyShotUserData->shotsTaken - shots},
                                                {"DailyFinds", 1}};
        for (auto& [id, group] : player.user().achievements->activeAchievements) {
            const auto* known = before.get(id);
            for (auto& task : group.items) {
                const auto really = played.find(task.config->action);
                if (really == played.end()) continue;
                // A group that was not active before starts from 0. With 3 had, 9 played and 10
                // required, the task must show 10, not 12.
                const int had = known ? known->items.at(std::size_t(task.itemIndex)).progressAmount : 0;
                EXPECT_EQ(task.progressAmount, std::min(had + really->second, task.config->amountRequired))
                    << id << " " << task.config->action;
                ++seen;
            }
        }
    }
    // Without this the test would pass if no active task had a known action.
    EXPECT_GE(seen, 4);
}
