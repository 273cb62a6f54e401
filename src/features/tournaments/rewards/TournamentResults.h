#pragma once
#include "engine/async/Promise.h"
#include "features/leaderboards/LeaderboardEntry.h"
#include "features/store/OpenMysteryRewards.h"
#include "ui/views/UIManager.h"

namespace Game {

// Claims what a tournament has brought the player, and shows it. There is one claim at a time: another call meanwhile
// does nothing.
class TournamentRewardsProcessor {
public:
    // The result that the player hears next; none when nothing waits.
    static std::shared_ptr<TournamentRewardGrant> nextGrant();
    // Only claims: resolves with what has been won. Rejected when the claim failed: then the grant still waits.
    static Promise<OpenMysteryRewardsLoadData> collect(std::shared_ptr<TournamentRewardGrant> grant);
    // Resolves when the player has seen it all.
    static Promise<> processRewards(std::shared_ptr<TournamentRewardGrant> grant);
    // Takes away the news of stages that are over: their grants pay nothing.
    static Promise<> claimRounds(const std::string& tournamentId);
    // Shows how the result that was just processed has moved the player: in the cup if it counts there, else in their
    // league. Resolves when the window has closed; never rejected.
    static Promise<> showClimb(std::shared_ptr<TournamentRewardGrant> grant, LayerType layer);
    // What the last claim has added, for the window that shows the leagues. It is only told once.
    static LeaderboardTrackingInfo getAndResetLBTrackingInfo();
};

// The results of tournaments, shown over the home screen: the table, and what it has brought. Before it, a notice tells
// a player whose tournament ends while they are at home why that table comes. Each promise resolves when these windows
// have closed, even if something went wrong.
namespace TournamentResults {

Promise<> beginVisit();  // the player has come home

std::vector<std::string> waitingResults();  // tournaments that are over, with something to claim
Promise<> showResult(UIView& home, const std::string& grantId);

std::vector<std::string> waitingRounds();  // stages that are over
Promise<> showRound(UIView& home, const std::string& grantId);

}

}
