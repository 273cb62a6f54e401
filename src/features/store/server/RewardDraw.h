#pragma once
#include "features/store/server/Rewards.h"

namespace Game {

// Combines several promised rewards into one, and decides what they leave to chance. The result holds only `things`,
// trophies, pins, ranks and room for tickets. Cards that a club cannot take any more become coins: `settings.json` says how many.
Reward drawRewards(ServerCall& call, const std::vector<Reward>& promised);

// A bag of clubs together with its coins. The reward "reward.mysterybox.tier-3.gold" says how many coins, and the
// result has its name. If there is no such reward, the bag holds only cards.
Reward bagWithCoins(const GlobalGameData& gameData, const Reward::Bag& bag);

// How many more cards of a club the player can use.
int cardsWanted(const ServerCall& call, const std::string& clubId);

// How many cards a bag of clubs holds, without a league's bonus.
int cardsIn(const GlobalGameData& gameData, const Reward::Bag& bag);

// The bag as a player in that division of the league wins it: the division's bonus adds cards. A fraction of a card is
// decided by chance, so that small bags gain by it, too. A bag whose number of cards is already decided stays as it is.
Reward::Bag wonInLeague(ServerCall& call, Reward::Bag bag, std::optional<int> divisionId);

}
