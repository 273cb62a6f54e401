#pragma once
#include "models/BattleConfig.h"

namespace Game {

// What a shot in a battle is worth by itself: the nearer to the cup, the more. Beside the green it is worth nothing.
struct BattleScore {
    int points = 0;
    int inchesToLip = 1;  // to the cup's lip; also from beside the green

    // `feetToInnerLip` counts from where the ball rests. A `multiplier` of 0 changes nothing.
    static BattleScore of(const BattleConfig::TiebreakerPoints& points, float multiplier, bool isOnGreen, bool isHoled,
                          float feetToInnerLip);
};

}
