#pragma once
#include "features/matches/MatchInfo.h"
#include "models/BattleConfig.h"

namespace Game {

// A stage of a battle as the hole of a match. Its flag is that of the first shot.
inline MatchHoleInfo holeOf(const BattleConfig::StageConfig& stage) {
    MatchHoleInfo hole;
    hole.course = stage.holeInfo.course, hole.hole = stage.holeInfo.hole, hole.wind = stage.wind;
    if (!stage.shotDefns.empty()) hole.pin = stage.shotDefns.front().pinIndex;
    return hole;
}

}
