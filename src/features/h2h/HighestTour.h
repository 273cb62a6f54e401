#pragma once
#include <algorithm>

#include "engine/text/PlainText.h"
#include "models/GlobalGameData.h"
#include "models/User.h"

namespace Game {

// The matches after which a tour opens whatever the player has won; none if only trophies open it.
inline std::optional<int> matchesForTour(const GlobalGameData& gameData, const H2HConfigItem& tour) {
    constexpr int second = 2;
    return tour.tour == second ? readNumber<int>(gameData.getSetting("matchesForSecondTour").value_or(""))
                               : std::nullopt;
}
// A tour opens at its trophies. The second one opens after some matches at the latest, so that who loses sees other
// holes, too.
inline bool opensTour(const GlobalGameData& gameData, const H2HConfigItem& tour, int maxTrophies, int matches) {
    if (maxTrophies >= tour.trophiesRequiredToUnlock) return true;
    const auto enough = matchesForTour(gameData, tour);
    return enough && matches >= *enough;
}
inline bool isTourOpen(const GlobalGameData& gameData, const H2HConfigItem& tour, const User& user) {
    const auto& standing = user.h2hUserData;
    return standing ? opensTour(gameData, tour, standing->getTotalMaxTrophies(),
                                standing->getTotalWins() + standing->getTotalLosses())
                    : opensTour(gameData, tour, 0, 0);
}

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
