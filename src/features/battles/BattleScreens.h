#pragma once
#include "ui/views/Window.h"

namespace Game {

// The screens of battles that other features know, too. What they open with stands in windows/BattleWindows.h.
inline constexpr Window<> battleGameMode{"Blueprints/Screens/Gameplay/BattleGameMode", LayerType::Gameplay};
inline constexpr Window<OrNone<struct BattleHomeLoadData>> battleHomeScreen{
    "Blueprints/Screens/BattleRoyale/BattleHomeScreen", LayerType::Screen};
inline constexpr const char* battleStageLoadingScreen = "Blueprints/Screens/BattleRoyale/BattleStageLoadingScreen";

}
