/*
 * Scales the coins and balls of a reward preview by the percentages of a golfer's tier.
 */
#include "features/tournaments/service/RewardScale.h"

#include <cmath>

namespace Game {

// 50 with 25 percent more is 62.5 and becomes 63. Without an adjustment the value skips the detour
// through float.
int scaleValue(int value, int percentAdjust) {
    if (percentAdjust == 0) return value;
    return int(std::ceil(float(percentAdjust + 100) / 100 * float(value)));
}

BagRewardPreview scaledFor(const TournamentConfigItem::RewardTierConfig& tier, const BagRewardPreview& preview) {
    BagRewardPreview scaled = preview;
    for (auto& reward : scaled.rewards) {
        reward.coins = scaleValue(reward.coins, tier.virtualRewardPercentAdjust);
        if (!reward.ballDefn) continue;
        auto& balls = reward.ballDefn->balls;
        // Percentages belong to balls by position; balls beyond the list keep their amount.
        for (std::size_t i = 0; i < std::min(balls.size(), tier.ballRewardPercentAdjusts.size()); ++i)
            balls[i].amount = scaleValue(balls[i].amount, tier.ballRewardPercentAdjusts[i]);
    }
    return scaled;
}

}
