#pragma once
#include "engine/async/Promise.h"
#include "features/leaderboards/LeaderboardEntry.h"
#include "features/leaderboards/LeagueServiceApi.h"
#include "ui/views/UIManager.h"

namespace Game {

// The player's place in their league, from 1, before and after a result.
struct LeagueClimb {
    LeagueUserData::Entry league;
    LeagueLeaderboard table;
    int before = 0, now = 0;
};

namespace LeaderboardMatchEndProcessor {

// Resolves with none when the place is the same, when it can't be had within two seconds, and for a player who has not
// been told of leagues yet. Tells analytics of the change.
Promise<std::optional<LeagueClimb>> climbInLeague(const LeaderboardTrackingInfo& added);

enum class FriendsRanking { Shown, LeftOut };

// Shows how a result has moved the player, among friends and in the league: the player's row travels from the old place
// to the new one. `added` is what the result has brought, as its service has counted it.
//     using namespace LeaderboardMatchEndProcessor;
//     processEndMatchResults(h2h.getAndResetLBTrackingInfo(), FriendsRanking::Shown, LayerType::Screen)
//         .then(flow, [flow] { flow->loadFrontEndScreen(...); });
// Resolves when all windows have closed, or at once when no place has changed; never rejected. What the server has not
// told within two seconds is left out. The mode or the screen that calls this may go meanwhile: only what it has attached
// itself ends with it.
Promise<> processEndMatchResults(const LeaderboardTrackingInfo& added, FriendsRanking friends, LayerType layer);

}

}
