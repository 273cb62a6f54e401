/*
 * Makes up a leaderboard and five cups, so that the cup views can be opened without a real
 * player's history. The table is passed to a view as its data, while the cups replace those of the
 * current player, where the views look them up. The fourth cup carries the reward by which the
 * results page finds it, and the fifth is the one still running.
 */
#pragma once
#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "features/leaderboards/CrestalCupServiceApi.h"
#include "models/User.h"
#include "ui/views/ViewExample.h"

namespace Game {

// For developers who open one of these views alone: a player in the fifth cup.
inline CrestalCupLeaderboard exampleCupTable() {
    CrestalCupLeaderboard table;
    for (int rank = 1; rank <= 50; ++rank) {
        // Gives distinct ids: rank 1 becomes "player-047" and rank 50 "player-0390".
        CrestalCupLeaderboard::Entry entry{.userId = "player-0" + std::to_string(40 + 7 * rank)};
        // Puts the current player at rank 12, within the top list, so that the row marked as their
        // own can be seen.
        if (rank == 12) entry.userId = player().id;
        entry.crestalCupRank = entry.tournamentRank = rank;
        // Falls by 45 with each rank and stays above zero: 2295 for rank 1, 90 for rank 50.
        entry.crestalCupScore = entry.tournamentScore = (52 - rank) * 45;
        if (rank <= 25) table.topCrestalCupPlayers.emplace_back(entry), table.topTournamentPlayers.emplace_back(entry);
    }
    return table;
}

constexpr std::int64_t exampleRewardId = 4;  // of the fourth cup

inline std::shared_ptr<CrestalCupUserData> exampleCups() {
    using std::chrono::days;
    const auto cups = std::make_shared<CrestalCupUserData>();
    constexpr int ranks[] = {41, 23, 8, 12, 0};
    for (int number = 1; number <= 5; ++number) {
        CrestalCupEntry entry{.crestalCupId = "cup.crestal." + std::to_string(number),
                              .crestalCupInstanceId = "example-" + std::to_string(number)};
        // Cups start 14 days apart. The fifth began 8 days ago and, lasting 13, has 5 left; the
        // fourth began 22 days ago and ended 9 days ago.
        entry.startDate = TimeUtil::now() - days(8 + 14 * (5 - number));
        entry.endTime = entry.startDate + days(13);
        // Cups 1 to 5 get the brackets 0, 1, 1, 2 and 2.
        entry.bracket = CrestalCupBracket(std::min(number / 2, 3));
        entry.crestalCupRank = entry.tournamentRank = number == 5 ? 7 : ranks[number - 1];
        // A better rank gives more points: 1540 for rank 12, 1690 for rank 7.
        entry.crestalCupScore = entry.tournamentScore = 1900 - 30 * entry.crestalCupRank;
        entry.cohortSize = 50;
        if (number == exampleRewardId) entry.rewardDefnIds = {exampleRewardId};
        // Comes after the fields are filled and before the entry is stored with the others.
        entry.afterRead();
        if (number == 5)
            cups->activeEntry = entry;
        else
            cups->completedEntries.push_back(entry);
    }
    return cups;
}

// Makes these cups the player's own, until the game ends.
inline void takeExampleCups() {
    player().crestalCupUserData = exampleCups();
    player().clientSettings->hasViewedCrestalCup = true;
}

}
