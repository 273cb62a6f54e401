/*
 * Ties a modal's blueprint path to the type of data it is opened with: the watched player's id,
 * the round's stats and a promise that may be left out.
 */
#pragma once
#include <optional>
#include <string>

#include "engine/async/Promise.h"
#include "features/replay/GameModeEvents.h"
#include "ui/views/Window.h"

namespace Game {

using namespace engine;

// After the player has watched somebody.
struct BattleVIPEventSpectatorResultsLoadData {
    std::string userId;
    RoundStatsUpdateEvent roundResultStatsUpdate;
    std::optional<Promise<>> hidePromise;
};
inline constexpr Window<BattleVIPEventSpectatorResultsLoadData> battleVIPEventSpectatorResultsModal{
    "Blueprints/Modals/BattleRoyale/BattleVIPEventSpectatorResultsModal"};

}
