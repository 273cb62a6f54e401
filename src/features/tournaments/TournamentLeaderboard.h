#pragma once
#include <functional>

#include "features/matches/MatchInfo.h"

namespace Game {

// The table of one stage, or of all, for those who are ranked together.
struct TournamentLeaderboard {
    struct Entry {
        std::string userId;
        std::optional<int> rank;  // from 1; none before he is ranked, -1 in a table made here for who has no hole yet
        int parScore = 0;         // strokes against par, in this stage
        int tiebreaker = 0;       // points, more are better
        int thruHole = 0;         // holes played
        int submitIndex = 0;      // who was in first
        bool roundFinal = false;
        MatchScorecard::PlayerScorecard scorecard;
        int baseParScore = 0, baseTiebreaker = 0;  // of the stages before, where they count
        std::optional<int> eliminatedStageIndex;

        int getOverallParScore() const { return parScore + baseParScore; }
        int getOverallTiebreaker() const { return tiebreaker + baseTiebreaker; }
        // The order of the rows, the best first. At the end only finished rounds stand above the others, before it all
        // who have played a hole.
        enum class Standings { Running, Final };
        static std::function<bool(const Entry&, const Entry&)> ascendingComparatorOverall(Standings standings);
        static void describe(Fields<Entry>& f);
    };
    std::vector<Entry> entries;
    static void describe(Fields<TournamentLeaderboard>& f);
};

// Who has won the most coins in tournaments, of all players.
struct TournamentLeaderboardEntry {
    std::string userId;
    std::int64_t coinsEarned = 0;
    int rank = 0;
    static void describe(Fields<TournamentLeaderboardEntry>& f);
};
struct TournamentLeaderboardResult {
    std::vector<TournamentLeaderboardEntry> topEntries, userLocalEntries;  // the best, and those around the player
};

}
