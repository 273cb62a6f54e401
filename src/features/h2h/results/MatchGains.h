#pragma once
#include "features/equipment/PinServiceApi.h"
#include "features/h2h/H2HMatchSession.h"
#include "models/RewardGrants.h"

namespace Game {

// What a match has brought both players, for its results and for analytics.
struct MatchGains {
    int trophies = 0, opponentTrophies = 0;  // below 0 when they were lost
    int coins = 0, opponentCoins = 0;        // from the purse; the player's include what pins have added

    // Without a `reward` it is not known who has won what: then all stay 0.
    MatchGains(const H2HMatchSession& session, const h2HRewardsDefn* reward,
               const std::vector<PropPinResult>& completedPropPins);
};

// What the match has brought the players' clubs: 0 for a player who has no club, or has come too far beyond this tour,
// and for a computer golfer, who does not earn by matches. The promise is never rejected.
struct MatchClubPoints {
    int own = 0, opponents = 0;
};
Promise<MatchClubPoints> clubPointsOfMatch(const H2HMatchSession& session,
                                           const std::vector<PropPinResult>& completedPropPins);

// Reports the result to analytics, once for each match whose end somebody has seen. It fetches the opponent's division.
void tellMatchResult(const H2HMatchSession& session, const h2HRewardsDefn* reward, const MatchGains& gains);
// Tells analytics that the match has brought a bag.
void tellAwardedBag(const H2HMatchSession& session, BagType type);

}
