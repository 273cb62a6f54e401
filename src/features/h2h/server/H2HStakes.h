#pragma once
#include "features/matches/server/MatchPage.h"
#include "features/store/server/Rewards.h"
#include "models/CourseConfig.h"

// What players and residents bring into a match of two, and what its winner takes along.
namespace Game {

enum class Opponents { Found, Friends, StarsGuest };  // friends play for less, and a star's guest for nothing

// The fee in coins or in tickets; none for other currencies, which no match is paid with.
std::optional<CurrencyPrice> feeOf(const H2HConfigItem& tour, CurrencyType currency, Opponents opponents);

// A new player's opponent is the golfer whom the tutorial has shown.
bool isFirstMatchOf(GameServer& server, const std::string& userId);
// A resident who is up at this hour and plays about as well as the player does now, else one of the same tour.
std::string residentFor(GameServer& server, const std::string& userId, int tour);
enum class DecidedOn { Hole, TieBreaker };
// How well they play, by each match against a resident that ends.
void learnForm(ServerPlayer& player, bool hasWon, DecidedOn what);
float skillInMatches(ServerPlayer& player);  // on the scale of residents' skill

// The resident plays as golfers of the same skill have done on these holes in this wind. A rematch, or a match with a
// friend, goes against somebody whom the player knows: then the resident is as strong as a new opponent would be now, so
// that nobody wins all matches from the same one. In tie-breakers all residents are as good as the player `against` whom
// the match goes. `holes`: the match's own and the tie-breaker.
MatchPlayerInfo residentPlayerOf(GameServer& server, const std::string& userId, const std::string& against,
                                 const MatchInfo& match, const std::array<CourseConfigItem::HoleInfo, 2>& holes);

// Adds a bag and a pin for the chest, each only where there is room. `defn` tells the screen with the results.
void addPrizes(ServerCall& call, int tour, bool isFirstMatch, h2HRewardsDefn& defn, Reward& reward);

}
