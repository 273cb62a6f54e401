#pragma once
#include "models/Rewards.h"

namespace Game {

// What a prop pin has paid for a hole or a stage.
struct PropPinResult {
    std::string pinId;
    std::optional<RewardBoost> rewardBoost;
    std::optional<int> rewardTier;  // which of the pin's rewards, from 0; without one it boosts nothing
    static void describe(Fields<PropPinResult>& f);
};

}
