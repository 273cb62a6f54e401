#pragma once
#include <optional>
#include <string>

#include "engine/async/Promise.h"
#include "models/Model.h"
#include "ui/views/Window.h"

namespace Game {

using namespace engine;

// What battleVIPEventSpectatorResultsModal opens with, after the player has watched somebody.
struct BattleVIPEventSpectatorResultsLoadData {
    struct Figures {
        int score = 0, shots = 0, holeOuts = 0;
        float totalFeetFromPin = 0, averageShotTime = 0;  // seconds
        Map<int, int> scorePercentiles;
    };
    std::string userId;
    Figures roundResultStatsUpdate;
    std::optional<Promise<>> hidePromise;
};
inline constexpr Window<BattleVIPEventSpectatorResultsLoadData> battleVIPEventSpectatorResultsModal{
    "Blueprints/Modals/BattleRoyale/BattleVIPEventSpectatorResultsModal"};

}
