#pragma once
#include <optional>
#include <string>

#include "engine/async/Promise.h"
#include "features/replay/GameModeEvents.h"
#include "ui/views/Window.h"

namespace Game {

// The screens of battles that other features know, too. What they open with stands in windows/BattleWindows.h.
inline constexpr Window<> battleGameMode{"Blueprints/Screens/Gameplay/BattleGameMode", LayerType::Gameplay};
inline constexpr Window<OrNone<struct BattleHomeLoadData>> battleHomeScreen{
    "Blueprints/Screens/BattleRoyale/BattleHomeScreen", LayerType::Screen};
inline constexpr const char* battleStageLoadingScreen = "Blueprints/Screens/BattleRoyale/BattleStageLoadingScreen";

// After the player has watched somebody.
struct BattleVIPEventSpectatorResultsLoadData {
    std::string userId;
    RoundStatsUpdateEvent roundResultStatsUpdate;
    std::optional<Promise<>> hidePromise;
};
inline constexpr Window<BattleVIPEventSpectatorResultsLoadData> battleVIPEventSpectatorResultsModal{
    "Blueprints/Modals/BattleRoyale/BattleVIPEventSpectatorResultsModal"};

}
