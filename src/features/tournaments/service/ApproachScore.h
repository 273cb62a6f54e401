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

}
