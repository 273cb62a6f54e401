#pragma once
#include "features/matches/server/MatchPage.h"
#include "features/store/server/Rewards.h"
#include "models/CourseConfig.h"

// What players and residents bring into a match of two, and what its winner takes along.
namespace Game {

// In coins or in tickets; none in what no match is paid with.
std::optional<CurrencyPrice> feeOf(const H2HConfigItem& tour, CurrencyType currency);

// A new player's opponent is the golfer whom the tutorial has shown.
bool isFirstMatchOf(GameServer& server, const std::string& userId);
// Somebody of the player's tour who is up at this hour.
std::string residentFor(GameServer& server, const std::string& userId, int tour);

// `holes`: the match's own and the tie-breaker.
MatchPlayerInfo residentPlayerOf(GameServer& server, const std::string& userId, const std::string& matchId,
                                 const std::array<CourseConfigItem::HoleInfo, 2>& holes);

// A bag and a pin for the chest, each only where there is room. `defn` tells the results' screen.
void addPrizes(ServerCall& call, int tour, bool isFirstMatch, h2HRewardsDefn& defn, Reward& reward);

}
