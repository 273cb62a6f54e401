#pragma once
#include "models/CourseConfig.h"

namespace Game {

// What the winner of a match gets when he has no slot left for the bag. A bag has about a fee in coins, and cards; with
// less than half of it, other modes would pay more than twice as much.
inline int coinsInsteadOfBag(const H2HConfigItem& tour) { return tour.coinCost * 3 / 5; }
}
