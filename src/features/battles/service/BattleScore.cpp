/*
 * Scores a single shot from its distance to the lip, its lie and a multiplier that comes last.
 */
#include "features/battles/service/BattleScore.h"

#include <cmath>

namespace Game {

static int rounded(float value) { return int(std::nearbyint(value)); }  // halves go to the even one

BattleScore BattleScore::of(const BattleConfig::TiebreakerPoints& points, float multiplier, bool isOnGreen,
                            bool isHoled, float feetToInnerLip) {
    constexpr float inches = 12;
    BattleScore score{.inchesToLip = std::max(1, rounded(feetToInnerLip * inches))};
    if (!isOnGreen && !isHoled) return score;
    // With maxPoints 100 and minPoints 10, 2.5 feet are 30 inches and give 70 points; 20 feet give
    // the 10.
    score.points = isHoled ? points.holeOutGir + points.holeInOne
                           : std::max(points.minPoints, points.maxPoints - score.inchesToLip);
    if (multiplier != 0) score.points = rounded(float(score.points) * multiplier);
    return score;
}

}
