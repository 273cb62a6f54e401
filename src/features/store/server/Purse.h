#pragma once
#include "models/Rewards.h"

namespace Game {

// What the places in an event win. In content/events their coins are thousandths of a purse; without a
// purse they win no coins.
inline std::vector<BagRewardPreview::RewardDefn> prizesFrom(const int* purse,
                                                            std::vector<BagRewardPreview::RewardDefn> prizes) {
    constexpr int share = 1000;
    for (auto& prize : prizes) prize.coins = int(std::int64_t(purse ? *purse : 0) * prize.coins / share);
    return prizes;
}

}
