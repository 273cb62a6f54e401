#pragma once
#include <map>

#include "models/CourseConfig.h"

namespace Game {

// On which of his open tours the flag stands, by their numbers and fees: the highest that he can pay three times, so
// that two lost matches do not end his evening; else the first.
inline int offeredTour(const std::map<int, int>& fees, std::int64_t coins) {
    constexpr int feesAtHand = 3;
    int offered = fees.empty() ? 0 : fees.begin()->first;
    for (auto& [tour, fee] : fees)
        if (std::int64_t(fee) * feesAtHand <= coins) offered = tour;
    return offered;
}

}
