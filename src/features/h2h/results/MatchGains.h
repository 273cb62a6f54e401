#pragma once
#include "features/equipment/PinServiceApi.h"
#include "features/h2h/H2HMatchSession.h"
#include "models/RewardGrants.h"

namespace Game {

// What a match has brought, as its results show it and analytics tells it.
struct MatchGains {
    int trophies = 0, opponentTrophies = 0;  // below 0 for what one has lost
    int coins = 0, opponentCoins = 0;        // out of the purse; the player's with what his pins have added

    // Without a `reward` nobody knows who has won what.
    MatchGains(const H2HMatchSession& session, const h2HRewardsDefn* reward,
               const std::vector<PropPinResult>& completedPropPins);
};

// What it has brought their clubs; 0 for who has none, or has come too far beyond this tour. A computer golfer earns in
// his own time. Never rejected.
struct MatchClubPoints {
    int own = 0, opponents = 0;
};
Promise<MatchClubPoints> clubPointsOfMatch(const H2HMatchSession& session,
                                           const std::vector<PropPinResult>& completedPropPins);

// Once for each match that somebody has seen the end of. The opponent's division is fetched for it.
void tellMatchResult(const H2HMatchSession& session, const h2HRewardsDefn* reward, const MatchGains& gains);
// The match has brought a bag.
void tellAwardedBag(const H2HMatchSession& session, BagType type);

}
