#pragma once
#include <string>

#include "ui/views/Window.h"

namespace Game {

// The data for opening the mode that shows a featured player's battle while it is being played
// (replayBattleGameMode).
struct WatchedBattle {
    std::string battleId, userId;
};
inline constexpr Window<WatchedBattle> replayBattleGameMode{"Blueprints/Screens/Gameplay/ReplayBattleGameMode",
                                                            LayerType::Gameplay};

}
