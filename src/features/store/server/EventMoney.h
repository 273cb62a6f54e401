#pragma once
#include <algorithm>
#include <vector>

#include "models/Rewards.h"

namespace Game {

// Entries to events that cost real money are bought in the store before. The player's record keeps their prices until
// they are used. False if there is none for this price.
inline bool useEntryToken(std::vector<float>& tokens, float price) {
    const auto token = std::ranges::find(tokens, price);
    if (token == tokens.end()) return false;
    tokens.erase(token);
    return true;
}

// What the places in an event win. In content/events their coins are thousandths of a purse; without a
// purse they win no coins.
inline std::vector<BagRewardPreview::RewardDefn> prizesFrom(const int* purse,
                                                            std::vector<BagRewardPreview::RewardDefn> prizes) {
    constexpr int share = 1000;
    for (auto& prize : prizes) prize.coins = int(std::int64_t(purse ? *purse : 0) * prize.coins / share);
    return prizes;
}

}
