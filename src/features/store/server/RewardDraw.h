#pragma once
#include "features/store/server/Rewards.h"

namespace Game {

// Decides what rewards leave open, and makes one of them: afterwards `things`, trophies, pins and ranks are all that it
// is. Cards that a club cannot take any more become coins: `settings.json` says how many.
Reward drawRewards(ServerCall& call, const std::vector<Reward>& promised);

// A bag of clubs with the coins that lie in it: the reward "reward.mysterybox.tier-3.gold" says how many, and has its
// name. Bags without one hold cards alone.
Reward bagWithCoins(const GlobalGameData& gameData, const Reward::Bag& bag);

// How many cards of a club a player can still use.
int cardsWanted(const ServerCall& call, const std::string& clubId);

// How many cards a bag of clubs holds, without a league's bonus.
int cardsIn(const GlobalGameData& gameData, const Reward::Bag& bag);

// The bag as somebody in that division of the league wins it: the division's bonus makes its cards more. What is less
// than a card is decided by chance, so that small bags gain by it, too. A bag whose cards are decided stays as it is.
Reward::Bag wonInLeague(ServerCall& call, Reward::Bag bag, std::optional<int> divisionId);

}
