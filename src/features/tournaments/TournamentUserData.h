#pragma once
#include <set>

#include "features/matches/MatchInfo.h"
#include "models/GameDataVocabulary.h"
#include "models/Model.h"

namespace Game {

// A player's entries in tournaments, as the server keeps them in the player's document. Each answer of the server may
// replace all of this data: look an entry up when you need it, and keep no pointer to it.
struct CohortInfo {  // the group that a player is ranked in
    std::string id;
    int tier = 0;  // how well its players play; the reward depends on it
    static void describe(auto& f) { f("id", &CohortInfo::id), f("tier", &CohortInfo::tier); }
};

struct TournamentUserData {
    struct ActiveMatchData {  // the round under way
        std::string matchToken;
        int stageIndex = 0;
        // What was used up for a hole, and in which attempt. Players who come back play that hole with the same things.
        std::optional<int> consumedBallHoleIndex, consumedPinsHoleIndex, consumedBallAttempt,
            consumedPracticePinAttempt;
        std::string consumedBallId;
        std::vector<std::string> consumedPinIds;
        static void describe(auto& f) {
            using A = ActiveMatchData;
            f("matchToken", &A::matchToken), f("stageIndex", &A::stageIndex);
            f("consumedBallHoleIndex", &A::consumedBallHoleIndex), f("consumedBallId", &A::consumedBallId);
            f("consumedPinsHoleIndex", &A::consumedPinsHoleIndex), f("consumedPinIds", &A::consumedPinIds);
            f("consumedBallAttempt", &A::consumedBallAttempt);
            f("consumedPracticePinAttempt", &A::consumedPracticePinAttempt);
        }
    };
    struct StageData {
        int roundsStarted = 0, roundsCompleted = 0;
        bool processed = false;  // the server has closed the stage and drawn its cut line
        static void describe(auto& f) {
            f("roundsStarted", &StageData::roundsStarted), f("roundsCompleted", &StageData::roundsCompleted);
            f("processed", &StageData::processed);
        }
    };
    struct TournamentEntry {
        std::string tournamentId;
        DivisionType division{};
        CohortInfo cohort;
        std::string tournamentInstanceId;  // names the group that is ranked together
        std::int64_t rewardDefnId = 0;     // of the grant that tells the result; 0 without one
        std::optional<ActiveMatchData> activeMatch;
        Map<int, StageData> stages;
        std::optional<int> eliminatedStageIndex;  // where the player missed the cut
        int tiebreaker = 0;

        int getStageRoundsCompleted(int stage) const;
        int getRoundsCompleted() const;        // in all stages
        int getStageReplays(int stage) const;  // rounds begun after the first one
        // Also true for a player who never finished a round there.
        bool hasMissedCut(int stage) const;
        static void describe(auto& f) {
            using E = TournamentEntry;
            f("id", &E::tournamentId), f("division", &E::division), f("cohort", &E::cohort);
            f("tournamentInstanceId", &E::tournamentInstanceId), f("rewardDefnId", &E::rewardDefnId);
            f("activeMatch", &E::activeMatch), f("stages", &E::stages);
            f("eliminatedStageIndex", &E::eliminatedStageIndex), f("tiebreaker", &E::tiebreaker);
        }
    };
    struct DivisionRatingData {
        std::vector<float> finalPercentiles;  // the latest results: 0.1 is among the best tenth of the field
        static void describe(auto& f) { f("finalPercentiles", &DivisionRatingData::finalPercentiles); }
    };

    Map<std::string, TournamentEntry> activeEntries;  // by tournament
    std::vector<TournamentEntry> completedEntries;
    Map<DivisionType, DivisionRatingData> ratingData;
    std::vector<float> realMoneyTokens;  // the prices of entries that were bought and not used yet

    bool hasRealMoneyToken(float price) const;
    static void describe(auto& f) {
        using T = TournamentUserData;
        f("activeEntries", &T::activeEntries), f("completedEntries", &T::completedEntries);
        f("ratingData", &T::ratingData), f("realMoneyTokens", &T::realMoneyTokens);
    }
};
using TournamentEntry = TournamentUserData::TournamentEntry;

struct ChallengeLeaderboardEntry {
    std::string userId;
    int rank = 0, score = 0, tiebreaker = 0;  // score: against par
    MatchScorecard::PlayerScorecard scorecard;
    static void describe(auto& f) {
        using E = ChallengeLeaderboardEntry;
        f("userId", &E::userId), f("rank", &E::rank), f("score", &E::score), f("tiebreaker", &E::tiebreaker);
        f("scorecard", &E::scorecard);
    }
};

// What a player has done in one challenge.
struct ChallengeEntry {
    struct ChallengeMissionStats {
        float bestValue = 0, latestValue = 0;
        static void describe(auto& f) {
            f("bestValue", &ChallengeMissionStats::bestValue), f("latestValue", &ChallengeMissionStats::latestValue);
        }
    };
    std::optional<TournamentUserData::ActiveMatchData> activeMatch;  // the attempt under way
    int timesCompleted = 0, retriesRemaining = 0;
    std::vector<std::string> missionsCompleted;
    Map<std::string, ChallengeMissionStats> missionStats;
    std::optional<MatchScorecard::PlayerScorecard> bestScorecard, latestScorecard;
    std::optional<ChallengeLeaderboardEntry> challengeLeaderboardEntry;  // set by whoever asked for it; never sent
    static void describe(auto& f) {
        using E = ChallengeEntry;
        f("activeMatch", &E::activeMatch), f("timesCompleted", &E::timesCompleted);
        f("retriesRemaining", &E::retriesRemaining), f("missionsCompleted", &E::missionsCompleted);
        f("missionStats", &E::missionStats), f("bestScorecard", &E::bestScorecard);
        f("latestScorecard", &E::latestScorecard);
    }
};

struct ChallengeUserData {
    Map<std::string, ChallengeEntry> entries;  // by challenge
    std::vector<float> realMoneyTokens;        // the prices of entries that were bought and not used yet
    bool hasRealMoneyToken(float price) const;
    static void describe(auto& f) {
        f("entries", &ChallengeUserData::entries), f("realMoneyTokens", &ChallengeUserData::realMoneyTokens);
    }
};

}
