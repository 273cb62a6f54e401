#pragma once
#include <algorithm>

#include "models/GlobalGameData.h"
#include "models/User.h"

namespace Game {

// The highest tour on which a player has played; matches far below it bring nothing to the player's club. `played` has a
// row for each such tour. Trophies that just suffice for a tour don't count it yet.
int highestTourPlayed(const GlobalGameData& gameData, int maxTrophies, const auto& played) {
    int highest = 1;
    for (auto& [tour, row] : played) {
        const auto* config = gameData.h2hConfig.get(tour);
        if (config && maxTrophies > (*config)->trophiesRequiredToUnlock) highest = std::max(highest, tour);
    }
    return highest;
}
inline int highestTourPlayed(const GlobalGameData& gameData, const User& user) {
    const auto& standing = user.h2hUserData;
    return standing ? highestTourPlayed(gameData, standing->getTotalMaxTrophies(), standing->entries) : 1;
}

}
