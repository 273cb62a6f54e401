#pragma once
#include <optional>
#include <string>

#include "engine/async/Promise.h"
#include "features/replay/GameModeEvents.h"

namespace Game {

using namespace engine;

// What BlueprintPaths::BattleVIPEventSpectatorResultsModal opens with, after the player has watched somebody.
struct BattleVIPEventSpectatorResultsLoadData {
    std::string userId;
    RoundStatsUpdateEvent roundResultStatsUpdate;
    std::optional<Promise<>> hidePromise;
};

}
