#pragma once
#include "features/h2h/H2HMatchSession.h"
#include "models/RewardGrants.h"

namespace Game {

// What a match has brought both players, for its results and for analytics. The player's part is what was paid, with all
// that pins have added.
struct MatchGains {
    int trophies = 0, opponentTrophies = 0;  // below 0 when they were lost
    int coins = 0, opponentCoins = 0;        // without those that came in place of a bag
    bool isStakeOnly = false;                // the match moves no trophies and earns no points for clubs

    // Without a `reward` it is not known who has won what: then all stay 0.
    MatchGains(const H2HMatchSession& session, const H2HMatchRewardGrant* reward);
};

// What the match has brought the opponent's club: 0 for an opponent who has no club, or has come too far beyond this
// tour, and for a computer golfer, who does not earn by matches. The promise is never rejected.
Promise<int> opponentsClubPoints(const H2HMatchSession& session);

// Reports the result to analytics, once for each match whose end somebody has seen. It fetches the opponent's division.
void tellMatchResult(const H2HMatchSession& session, const h2HRewardsDefn* reward, const MatchGains& gains);
// Tells analytics that the match has brought a bag.
void tellAwardedBag(const H2HMatchSession& session, BagType type);

}
