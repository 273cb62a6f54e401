#pragma once
#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "features/leaderboards/LeagueServiceApi.h"
#include "ui/views/ViewExample.h"

namespace Game {

// For developers who open one of these views alone: a league of the third division, with the player in the eighth
// place.
inline LeagueLeaderboard exampleLeague() {
    LeagueLeaderboard table{.leagueId = "example", .divisionId = 3, .maxPromotionIndex = 5, .minRelegationIndex = 17};
    for (int i = 0; i < 21; ++i) {
        LeagueLeaderboardEntry entry{.userId = "player-0" + std::to_string(40 + 7 * i), .coins = (22 - i) * 350 / 2};
        if (i == 7) entry.userId = player().id;
        table.entries.push_back(entry);
    }
    return table;
}

}
