#pragma once
#include <string>

namespace Game {

// With which the mode is opened that shows somebody who is featured in a battle, while he plays
// (BlueprintPaths::ReplayBattleGameMode).
struct WatchedBattle {
    std::string battleId, userId;
};

}
