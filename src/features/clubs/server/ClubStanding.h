#pragma once
#include "features/clubs/server/ClubSeasons.h"

namespace Game {

// Where a club stands in a season.
struct ClubStanding {
    std::string clubId;
    std::array<int, 3> points{};     // in the regular season, the playoffs and the finals
    GuildSeasonDivision division{};  // by the sum of these
    // Set from the playoffs on; empty for a club that has missed them.
    std::string cohortId;
    GuildSeasonDivision cohortDivision{};
    int playoffRank = 0, finalsRank = 0;  // 0: not in it
    int total() const { return points[0] + points[1] + points[2]; }
};

// Shares out a division's clubs among cohorts of the same size, in which they compete from the playoffs on. Where the
// numbers do not come out even, the best clubs of the next lower division fill the free places.
void formCohorts(std::vector<ClubStanding>& rows, const ClubSeason& season, Instant when);

}
