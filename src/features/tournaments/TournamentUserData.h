#pragma once
#include <set>

#include "models/GameDataVocabulary.h"
#include "models/Model.h"

// What a player has going in tournaments, as the server keeps it in his document. Each answer may bring a new one, whole:
// look an entry up when you need it, and keep no pointer to it.
namespace Game {

struct CohortInfo {  // whom a player is ranked with
    std::string id;
    int tier = 0;  // how well they play; the reward goes with it
    static void describe(Fields<CohortInfo>& f);
};

struct TournamentUserData {
    struct ActiveMatchData {  // the round that goes on
        std::string matchToken;
        int stageIndex = 0;
        // What was used up for a hole, and at which attempt: who comes back plays that hole with the same.
        std::optional<int> consumedBallHoleIndex, consumedPinsHoleIndex, consumedBallAttempt,
            consumedPracticePinAttempt;
        std::string consumedBallId;
        std::vector<std::string> consumedPinIds;
        static void describe(Fields<ActiveMatchData>& f);
    };
    struct StageData {
        int roundsStarted = 0, roundsCompleted = 0;
        bool processed = false;  // the server has closed the stage and drawn its cut line
        static void describe(Fields<StageData>& f);
    };
    struct TournamentEntry {
        std::string tournamentId;
        DivisionType division{};
        CohortInfo cohort;
        std::string tournamentInstanceId;  // those who are ranked together
        std::int64_t rewardDefnId = 0;     // 0 when he has won nothing
        std::optional<ActiveMatchData> activeMatch;
        Map<int, StageData> stages;
        std::optional<int> eliminatedStageIndex;  // where he missed the cut
        int tiebreaker = 0;

        int getStageRoundsCompleted(int stage) const;
        int getStageReplays(int stage) const;  // rounds begun after the first one
        // Also who never finished a round there.
        bool hasMissedCut(int stage) const;
        static void describe(Fields<TournamentEntry>& f);
    };
    struct DivisionRatingData {
        std::vector<float> finalPercentiles;
        static void describe(Fields<DivisionRatingData>& f);
    };

    Map<std::string, TournamentEntry> activeEntries;  // by tournament
    std::vector<TournamentEntry> completedEntries;
    Map<DivisionType, DivisionRatingData> ratingData;
    std::vector<float> realMoneyTokens;  // the prices of entries that he has bought and not used

    bool hasRealMoneyToken(float price) const;
    static void describe(Fields<TournamentUserData>& f);
};
using TournamentEntry = TournamentUserData::TournamentEntry;

}
