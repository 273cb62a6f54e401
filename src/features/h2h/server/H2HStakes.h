#pragma once
#include "features/store/server/Rewards.h"
#include "models/CourseConfig.h"

// What players pay for a match of two, and what its winner takes along.
namespace Game {

enum class Opponents { Found, Friends, StarsGuest };  // friends play for less, and a star's guest for nothing

// The fee in coins or in tickets; none for other currencies, which no match is paid with.
std::optional<CurrencyPrice> feeOf(const H2HConfigItem& tour, CurrencyType currency, Opponents opponents);

// Adds a bag and a pin for the chest, each only where there is room. `defn` tells the screen with the results.
void addPrizes(ServerCall& call, int tour, bool isFirstMatch, h2HRewardsDefn& defn, Reward& reward);

}
