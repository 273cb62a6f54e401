#pragma once
#include "models/BattleConfig.h"

namespace Game {

// A shot of a battle is worth what it brings by itself: the nearer to the cup, the more. Beside the green it is worth
// nothing.
struct BattleScore {
    int points = 0;
    int inchesToLip = 1;  // of the cup; also from beside the green

    // `feetToInnerLip`: from where the ball rests. `multiplier`: 0 changes nothing.
    static BattleScore of(const BattleConfig::TiebreakerPoints& points, float multiplier, bool isOnGreen, bool isHoled,
                          float feetToInnerLip);
};

}
