#pragma once
#include "engine/async/Promise.h"
#include "features/leaderboards/LeaderboardTrackingInfo.h"
#include "models/RewardGrants.h"
#include "ui/views/UIManager.h"

namespace Game {

// What a tournament has brought its player: claims the grant, and shows what it holds. One at a time; who comes meanwhile
// has nothing to do.
class TournamentRewardsProcessor {
public:
    // Resolves when the player has seen it all. Rejected when the claim failed: then the grant still waits.
    static Promise<> processRewards(std::shared_ptr<TournamentRewardGrant> grant);
    // How the result that was just processed has moved the player: in the cup if it counts there, else in his league.
    // Resolves when the window has closed; never rejected.
    static Promise<> showClimb(std::shared_ptr<TournamentRewardGrant> grant, LayerType layer);
    // What the last claims have added, for who shows the leagues. It is told once.
    static LeaderboardTrackingInfo getAndResetLBTrackingInfo();
};

}
