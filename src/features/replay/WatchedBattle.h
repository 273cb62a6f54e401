#pragma once
#include <string>

namespace Game {

// The data for opening the mode that shows a featured player's battle while it is being played
// (BlueprintPaths::ReplayBattleGameMode).
struct WatchedBattle {
    std::string battleId, userId;
};

}
