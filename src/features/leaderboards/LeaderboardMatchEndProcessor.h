#pragma once
#include "engine/async/Promise.h"
#include "features/leaderboards/LeaderboardTrackingInfo.h"
#include "ui/views/UIManager.h"

namespace Game {

namespace LeaderboardMatchEndProcessor {

enum class FriendsRanking { Shown, LeftOut };

// Shows how a result has moved the player, among his friends and in his league: his row travels from the old place to
// the new one. `added` is what the result has brought, as its service has counted it.
//     using namespace LeaderboardMatchEndProcessor;
//     processEndMatchResults(h2h.getAndResetLBTrackingInfo(), FriendsRanking::Shown, LayerType::Screen)
//         .then(flow, [flow] { flow->loadFrontEndScreen(...); });
// Resolves when all windows have closed, at once when no place has changed; never rejected. It needs nobody: the mode
// or the screen that calls may go meanwhile, and with it only what it has attached itself.
Promise<> processEndMatchResults(const LeaderboardTrackingInfo& added, FriendsRanking friends, LayerType layer);

}

}
