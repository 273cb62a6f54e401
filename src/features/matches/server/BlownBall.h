#pragma once
#include "features/replay/ReplayShotData.h"
#include "models/BattleConfig.h"

namespace Game {

// Recorded golf was played in calm air. This lets the wind blow in which everybody plays the shot: it pushes the ball
// as much as it does in play, and the golfer has aimed against it, so that the ball still lands where it did.
void letWindBlow(ReplayShotData& shot, const MatchWindInfo& wind, const Vec3& north);

}
