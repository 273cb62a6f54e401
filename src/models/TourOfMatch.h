#pragma once
#include "models/GlobalGameData.h"

namespace Game {

// The tour on which matches of this configuration are played. None if the game data lacks it, for example because the
// tour was taken out since the match began.
inline std::shared_ptr<const H2HConfigItem> tourOfMatch(const GlobalGameData& gameData,
                                                        const std::string& matchConfigId) {
    for (auto& [number, tour] : gameData.h2hConfig)
        if (tour->matchConfigId == matchConfigId) return tour;
    return nullptr;
}

}
