/*
 * Computes a price that falls in proportion to the minutes left and is never below 1.
 */
#include "features/store/service/SpeedUpCost.h"

#include <algorithm>

namespace Game {

int getSpeedUpCost(float speedupStartingCost, int cooldownInMin, std::int64_t curMinRemaining) {
    if (cooldownInMin < 1) return 1;
    const float share = float(cooldownInMin - curMinRemaining) / float(cooldownInMin);
    // Adding 0.99 before the cut rounds up: 8.33 becomes 9.32, then 9.
    return int(std::max(1.0f, speedupStartingCost - share * speedupStartingCost + 0.99f));
}

}
