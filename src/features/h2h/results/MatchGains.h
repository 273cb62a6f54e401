#pragma once
#include "engine/object/Object.h"
#include "features/h2h/H2HMatchSession.h"
#include "models/RewardGrants.h"

namespace Game {

// What a match has brought both players, with all that pins have added.
struct MatchGains {
    std::shared_ptr<const h2HRewardsDefn> reward;  // none when it is not known who has won what: then all stay 0
    int trophies = 0, opponentTrophies = 0;        // below 0 when they were lost
    bool hasFilledTour = false;                    // it had no room for all the trophies that were won
    int coins = 0, opponentCoins = 0;              // without those that came in place of a bag
    int clubPoints = 0, opponentClubPoints = 0;    // for their clubs, without those of the player's prop pins
    int clubPointsOfPropPins = 0;

    bool isCounted() const;  // among the player's wins or defeats

    MatchGains() = default;
    MatchGains(const H2HMatchSession& session, const H2HMatchRewardGrant& grant);  // all but the points for clubs
};

// Claims the reward of a match, and resolves with all that the match has brought: at the latest when the player's patience
// ends. A reward that hasn't come by then is left for the menu to claim. Ends with `owner`, who calls this once.
Promise<MatchGains> claimGains(Object* owner, const H2HMatchSessionPointer& match);

// Reports the result to analytics, once for each match whose end somebody has seen. It fetches the opponent's division.
void tellMatchResult(const H2HMatchSession& session, const MatchGains& gains);

// How a hole or a match has ended for the player: a moment of suspense, then the result. Ends with the screen.
void playResult(engine::Object* screen, h2HRewardsDefn::PlacementType result);

}
