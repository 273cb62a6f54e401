#pragma once
#include <algorithm>

#include "models/GuildSeasonConfig.h"

namespace Game {

// The season points that a club's place in a battle brings each member who was in the last round, or 0.
inline int battleBonusOf(const GuildSeasonConfig::PointsConfig& points, int clubRank) {
    const auto band = std::ranges::find_if(points.guildBattleBonusPoints, [clubRank](const auto& each) {
        return each.minRank <= clubRank && (!each.maxRank || clubRank <= *each.maxRank);
    });
    return band == points.guildBattleBonusPoints.end() ? 0 : band->seasonPoints;
}

}
