#pragma once
#include "features/matches/MatchInfo.h"
#include "features/tournaments/TournamentUserData.h"

namespace Game {

struct ChallengeLeaderboardEntry {
    std::string userId;
    int rank = 0, score = 0, tiebreaker = 0;  // score: against par
    MatchScorecard::PlayerScorecard scorecard;
    static void describe(Fields<ChallengeLeaderboardEntry>& f);
};

// What a player has done in one challenge.
struct ChallengeEntry {
    struct ChallengeMissionStats {
        float bestValue = 0, latestValue = 0;
        static void describe(Fields<ChallengeMissionStats>& f);
    };
    std::optional<TournamentUserData::ActiveMatchData> activeMatch;  // the attempt under way
    int timesCompleted = 0, retriesRemaining = 0;
    std::vector<std::string> missionsCompleted;
    Map<std::string, ChallengeMissionStats> missionStats;
    std::optional<MatchScorecard::PlayerScorecard> bestScorecard, latestScorecard;
    std::optional<ChallengeLeaderboardEntry> challengeLeaderboardEntry;  // set by whoever asked for it; never sent
    static void describe(Fields<ChallengeEntry>& f);
};

struct ChallengeUserData {
    Map<std::string, ChallengeEntry> entries;  // by challenge
    std::vector<float> realMoneyTokens;        // the prices of entries that were bought and not used yet
    bool hasRealMoneyToken(float price) const;
    static void describe(Fields<ChallengeUserData>& f);
};

}
