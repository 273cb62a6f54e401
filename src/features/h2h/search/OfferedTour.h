#pragma once
#include <map>

#include "models/CourseConfig.h"

namespace Game {

// The open tour on which the flag stands, by the tours' numbers and fees: the highest that the player can pay three
// times, so that two lost matches do not end the evening. If there is none, the first.
inline int offeredTour(const std::map<int, int>& fees, std::int64_t coins) {
    constexpr int feesAtHand = 3;
    int offered = fees.empty() ? 0 : fees.begin()->first;
    for (auto& [tour, fee] : fees)
        if (std::int64_t(fee) * feesAtHand <= coins) offered = tour;
    return offered;
}

}
