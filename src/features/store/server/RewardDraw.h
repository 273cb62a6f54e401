#pragma once
#include "features/store/server/Rewards.h"

namespace Game {

// Decides what rewards leave open, and makes one of them: afterwards `things`, trophies, pins and ranks are all that it
// is.
Reward drawRewards(ServerCall& call, const std::vector<Reward>& promised);

// How many cards a bag of clubs holds.
int cardsIn(const GlobalGameData& gameData, const Reward::Bag& bag);

}
