#pragma once
#include "models/TournamentConfig.h"
#include "play/modes/ShotResults.h"

namespace Game {

// The first shot of a hole that reaches the green, or the cup. It decides whether the green was reached in regulation,
// and earns points that decide between players with equal strokes.
struct Approach {
    int strokes = 0;  // with this one
    int par = 0;
    bool isHoled = false;
    float feetToInnerLip = 0;  // from where the ball lies

    GIRData score(const TournamentConfigItem::TiebreakerPoints& points) const;
};

// What a place pays to golfers of this tier: more for better ones. Both the server and the screens use it.
BagRewardPreview scaledFor(const TournamentConfigItem::RewardTierConfig& tier, const BagRewardPreview& preview);
int scaleValue(int value, int percentAdjust);  // rounded up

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
