#pragma once
#include "models/TournamentConfig.h"

namespace Game {

// By how much more a place in this division counts for the player's club. Both the server and the screens use it.
inline std::vector<RewardBoost> clubBoostsOf(const TournamentConfigItem::DivisionConfig& division, int cohortTier) {
    std::vector<RewardBoost> boosts;
    const auto* tier = division.getRewardForCohortTier(cohortTier);
    for (const int percent : {tier ? tier->guildPointsPercentAdjust : 0, division.guildPointsPercentAdjust})
        if (percent)
            boosts.push_back({percent, RewardBoost::IncreaseType::Percentage, RewardBoost::RewardTypes::GuildPoints});
    return boosts;
}

}
