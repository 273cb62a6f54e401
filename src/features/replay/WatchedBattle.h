#pragma once
#include <string>

#include "ui/views/Window.h"

namespace Game {

// Shows a featured player's battle while it is being played.
struct WatchedBattle {
    std::string battleId, userId;
};
inline constexpr Window<WatchedBattle> replayBattleGameMode{"Blueprints/Screens/Gameplay/ReplayBattleGameMode",
                                                            LayerType::Gameplay};

}
