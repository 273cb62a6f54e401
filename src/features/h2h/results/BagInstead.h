#pragma once
#include "models/CourseConfig.h"

namespace Game {

// What the winner of a match gets when he has no slot left for the bag: a quarter of the fee, in coins.
inline int coinsInsteadOfBag(const H2HConfigItem& tour) { return tour.coinCost / 4; }

}
