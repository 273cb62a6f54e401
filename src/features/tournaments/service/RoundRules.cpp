/*
 * Scores the approach to a green for breaking ties, and scales rewards by tier. Approach::score
 * settles regulation first and gives points only if it was met, with pointsForEarly on top for a
 * stroke or more to spare.
 */
#include "features/tournaments/service/RoundRules.h"

#include <cmath>

namespace Game {

// Extra points for reaching the green even earlier than regulation asks, and more for holing out that early.
static int pointsForEarly(const Approach& approach, const TournamentConfigItem::TiebreakerPoints& points) {
    // With a maximum of 100, a minimum of 10 and 200 for an ace, holing out in two on a par 5 adds
    // 90 + 190 = 280.
    int score = points.maxPoints - points.minPoints;
    const int ace = points.holeInOne - points.minPoints;
    if (!approach.isHoled) return score;
    if (approach.strokes == 1 && approach.par >= 4) score += approach.par == 4 ? ace : 2 * ace;
    if (approach.strokes == 2) score += ace;
    return score;
}

GIRData Approach::score(const TournamentConfigItem::TiebreakerPoints& points) const {
    GIRData result;
    result.gir = strokes <= par - 2 ? GreenInRegulationType::SUCCEEDED : GreenInRegulationType::FAILED;
    if (result.gir == GreenInRegulationType::FAILED) return result;
    if (isHoled) {
        result.tieBreakerScore = points.holeOutGir + (strokes == 1 ? points.holeInOne : 0);
    } else {
        // A ball 2.5 feet away loses 30 points. At least one inch is taken off, so a ball that
        // isn't holed stays below maxPoints unless minPoints lifts it.
        const int inches = int(std::nearbyint(feetToInnerLip * 12));  // halves go to the even one
        result.tieBreakerScore = std::max(points.minPoints, points.maxPoints - std::max(1, inches));
    }
    // A par 4 reached in one or a par 5 in two; a par 3 can't get here.
    if (strokes <= par - 3) result.tieBreakerScore += pointsForEarly(*this, points);
    return result;
}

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
        for (std::size_t i = 0; i < std::min(balls.size(), tier.ballRewardPercentAdjusts.size()); ++i)
            balls[i].amount = scaleValue(balls[i].amount, tier.ballRewardPercentAdjusts[i]);
    }
    return scaled;
}

}
