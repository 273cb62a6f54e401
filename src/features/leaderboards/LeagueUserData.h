#pragma once
#include <algorithm>

#include "engine/describe/Fields.h"
#include "models/GameDataRecords.h"

namespace Game {

// A player's leagues. Each lasts about a week, among golfers of one division; the server begins and ends them.
struct LeagueUserData {
    struct Entry {
        std::string leagueId;
        std::string startDate;  // "2026-03-05T07:09:11", without a time zone
        Instant endTime{};
        int divisionId = 0;
        LeagueProgression progression = LeagueProgression::NO_CHANGE;  // what it has brought, once it is over
        static void describe(auto& f) {
            f("leagueId", &Entry::leagueId), f("startDate", &Entry::startDate), f("endTime", &Entry::endTime);
            f("divisionId", &Entry::divisionId), f("progression", &Entry::progression);
        }
    };
    std::optional<Entry> currentLeague;
    std::vector<Entry> previousLeagues;
    int maxDivisionIdReached = 0;

    static void describe(auto& f) {
        f("currentLeague", &LeagueUserData::currentLeague), f("previousLeagues", &LeagueUserData::previousLeagues);
        f("maxDivisionIdReached", &LeagueUserData::maxDivisionIdReached);
    }
};

// The division of the running league; none when no league runs.
inline std::optional<int> divisionIdOf(const std::shared_ptr<LeagueUserData>& league) {
    return league && league->currentLeague ? std::optional(league->currentLeague->divisionId) : std::nullopt;
}

// The highest division that a player has reached in the leagues stays open. Before the first league it is the lowest.
inline DivisionType highestDivision(const std::shared_ptr<LeagueUserData>& leagues,
                                    const std::vector<LeagueDivisionDefn>& divisions) {
    const auto reached =
        std::ranges::find(divisions, leagues ? leagues->maxDivisionIdReached : 0, &LeagueDivisionDefn::id);
    return reached == divisions.end() ? DivisionType::Amateur : reached->divisionType;
}

}
