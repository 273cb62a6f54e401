#pragma once
#include "models/GameDataVocabulary.h"
#include "models/Model.h"

// What a player has going in battles, as the server keeps it in his document. Each answer may bring a new one, whole:
// look an entry up when you need it, and keep no pointer to it.
namespace Game {

struct BattleUserData {
    struct ActiveMatchData {  // while he plays
        std::string matchToken;
        // What was used up in a stage: who comes back plays that stage with the same.
        std::optional<int> consumedBallStageIndex, consumedPinsStageIndex;
        std::string consumedBallId;
        std::vector<std::string> consumedPinIds;
        static void describe(Fields<ActiveMatchData>& f);
    };
    struct BattleEntry {
        std::string battleId;
        std::string battleMatchId;  // empty while the token is what leads to the match
        DivisionType division{};
        Instant startTime{};
        std::int64_t rewardDefnId = 0;  // 0 when he has won nothing
        std::optional<ActiveMatchData> activeMatch;
        static void describe(Fields<BattleEntry>& f);
    };
    struct BattleDivisionStats {
        Map<int, int> finalRankCounts;  // how often he has come in at this place
        int finalRoundCount = 0;        // battles in which he played the last stage
        std::int64_t coinsWon = 0;
        static void describe(Fields<BattleDivisionStats>& f);
    };

    Map<std::string, BattleEntry> activeEntries;  // by battle
    std::vector<BattleEntry> completedEntries;    // the latest one last
    Map<DivisionType, BattleDivisionStats> stats;
    std::vector<float> realMoneyTokens;  // the prices of entries that he has bought and not used

    bool hasRealMoneyToken(float price) const;
    int getTotalFinalRanks() const;  // battles that he has won
    int getTotalFinalRounds() const;
    std::int64_t getTotalCoinsWon() const;
    static void describe(Fields<BattleUserData>& f);
};
using BattleEntry = BattleUserData::BattleEntry;

}
