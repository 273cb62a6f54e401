#pragma once
#include <tuple>

#include "engine/describe/Fields.h"
#include "models/Model.h"

namespace Game {

// A place on the board of all players, who are ranked by their trophies.
struct LeaderboardEntry {
    struct RowData {
        int trophies = 0, wins = 0, losses = 0;
        bool operator==(const RowData&) const = default;
        float winPct() const { return wins + losses < 1 ? 0 : float(wins) / float(wins + losses); }  // from 0 to 1
        static void describe(auto& f) {
            f("trophies", &RowData::trophies), f("wins", &RowData::wins), f("losses", &RowData::losses);
        }
    };
    int rank = 0;  // from 1; in a list of friends, among them
    std::string userId;
    RowData rowData;

    // The better one first.
    static bool DESCENDING_SORT(const LeaderboardEntry& a, const LeaderboardEntry& b) {
        const auto order = [](const LeaderboardEntry& entry) {
            return std::tuple(-entry.rowData.trophies, -entry.rowData.winPct(), std::string_view(entry.userId));
        };
        return order(a) < order(b);
    }
    static void describe(auto& f) {
        f("rank", &LeaderboardEntry::rank), f("userId", &LeaderboardEntry::userId);
        f("rowData", &LeaderboardEntry::rowData);
    }
};

// What the last matches have added, until the leaderboards show it.
struct LeaderboardTrackingInfo {
    int coins = 0, numGames = 0, wins = 0, losses = 0, trophies = 0;
    friend bool operator==(const LeaderboardTrackingInfo&, const LeaderboardTrackingInfo&) = default;
};

enum class LeaderboardSpan { ALL_TIME, WEEKLY };  // the time that a table of all players counts

}
