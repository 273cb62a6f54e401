#pragma once
#include "models/CourseConfig.h"

namespace Game {

// The coins that the winner of a match gets when there is no slot left for the bag. A bag holds about a fee in coins,
// and cards. With less than half of the fee, other modes would pay more than twice as much.
inline int coinsInsteadOfBag(const H2HConfigItem& tour) { return tour.coinCost * 3 / 5; }
}
