#pragma once
#include <algorithm>

#include "features/leaderboards/LeagueUserData.h"
#include "models/GameDataRecords.h"

namespace Game {

// The highest division that a player has reached in the leagues stays open. Before the first league it is the lowest.
inline DivisionType highestDivision(const std::shared_ptr<LeagueUserData>& leagues,
                                    const std::vector<LeagueDivisionDefn>& divisions) {
    const auto reached =
        std::ranges::find(divisions, leagues ? leagues->maxDivisionIdReached : 0, &LeagueDivisionDefn::id);
    return reached == divisions.end() ? DivisionType::Amateur : reached->divisionType;
}

}
