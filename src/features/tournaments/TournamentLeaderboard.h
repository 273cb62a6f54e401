#pragma once
#include <functional>

#include "features/matches/MatchInfo.h"

namespace Game {

// The table of one stage, or of all stages, for the players who are ranked together.
struct TournamentLeaderboard {
    struct Entry {
        std::string userId;
        std::optional<int> rank;  // from 1; none: not ranked yet; -1: no hole played yet, in a table made by the client
        int parScore = 0;         // strokes against par, in this stage
        int tiebreaker = 0;       // points, more are better
        int thruHole = 0;         // holes played
        int submitIndex = 0;      // lower for those who were in earlier
        bool roundFinal = false;
        MatchScorecard::PlayerScorecard scorecard;
        int baseParScore = 0, baseTiebreaker = 0;  // of earlier stages, where those count
        std::optional<int> eliminatedStageIndex;

        int getOverallParScore() const { return parScore + baseParScore; }
        int getOverallTiebreaker() const { return tiebreaker + baseTiebreaker; }
        // The order of the rows, the best first. In a final table, finished rounds stand above all others; in a running
        // one, all rounds with a hole played do.
        enum class Standings { Running, Final };
        static std::function<bool(const Entry&, const Entry&)> ascendingComparatorOverall(Standings standings);
        static void describe(auto& f) {
            f("userId", &Entry::userId), f("rank", &Entry::rank), f("parScore", &Entry::parScore);
            f("tiebreaker", &Entry::tiebreaker), f("thruHole", &Entry::thruHole), f("submitIndex", &Entry::submitIndex);
            f("roundFinal", &Entry::roundFinal), f("scorecard", &Entry::scorecard),
                f("baseParScore", &Entry::baseParScore);
            f("baseTiebreaker", &Entry::baseTiebreaker), f("eliminatedStageIndex", &Entry::eliminatedStageIndex);
        }
    };
    std::vector<Entry> entries;
    static void describe(auto& f) { f("entries", &TournamentLeaderboard::entries); }
};

// A row in the table of those who have won the most coins in tournaments.
struct TournamentLeaderboardEntry {
    std::string userId;
    std::int64_t coinsEarned = 0;
    int rank = 0;
    static void describe(auto& f) {
        using E = TournamentLeaderboardEntry;
        f("userId", &E::userId), f("coinsEarned", &E::coinsEarned), f("rank", &E::rank);
    }
};
struct TournamentLeaderboardResult {
    std::vector<TournamentLeaderboardEntry> topEntries, userLocalEntries;  // the best, and those around the player
};

}
