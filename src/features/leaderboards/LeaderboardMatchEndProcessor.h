#pragma once
#include "engine/async/Promise.h"
#include "features/leaderboards/LeaderboardTrackingInfo.h"
#include "ui/views/UIManager.h"

namespace Game {

namespace LeaderboardMatchEndProcessor {

enum class FriendsRanking { Shown, LeftOut };

// Shows how a result has moved the player, among friends and in the league: the player's row travels from the old place
// to the new one. `added` is what the result has brought, as its service has counted it.
//     using namespace LeaderboardMatchEndProcessor;
//     processEndMatchResults(h2h.getAndResetLBTrackingInfo(), FriendsRanking::Shown, LayerType::Screen)
//         .then(flow, [flow] { flow->loadFrontEndScreen(...); });
// Resolves when all windows have closed, or at once when no place has changed; never rejected. The mode or the screen
// that calls this may go meanwhile: only what it has attached itself ends with it.
Promise<> processEndMatchResults(const LeaderboardTrackingInfo& added, FriendsRanking friends, LayerType layer);

}

}
