#pragma once
#include "models/GameDataVocabulary.h"
#include "models/Model.h"

// A player's battles, as the server keeps them in the player's document. Each answer may bring a new document, whole:
// look an entry up when you need it, and keep no pointer to it.
namespace Game {

struct BattleUserData {
    struct ActiveMatchData {  // while the player is in the match
        std::string matchToken;
        // What was used up in a stage: a player who comes back plays that stage with the same.
        std::optional<int> consumedBallStageIndex, consumedPinsStageIndex;
        std::string consumedBallId;
        std::vector<std::string> consumedPinIds;
        static void describe(Fields<ActiveMatchData>& f);
    };
    struct BattleEntry {
        std::string battleId;
        std::string battleMatchId;  // empty while only the token leads to the match
        DivisionType division{};
        Instant startTime{};
        std::int64_t rewardDefnId = 0;  // 0 when nothing was won
        std::optional<ActiveMatchData> activeMatch;
        static void describe(Fields<BattleEntry>& f);
    };
    struct BattleDivisionStats {
        Map<int, int> finalRankCounts;  // by place: how often the player has ended there
        int finalRoundCount = 0;        // battles in which the player reached the last stage
        std::int64_t coinsWon = 0;
        static void describe(Fields<BattleDivisionStats>& f);
    };

    Map<std::string, BattleEntry> activeEntries;  // by battle
    std::vector<BattleEntry> completedEntries;    // the latest one last
    Map<DivisionType, BattleDivisionStats> stats;
    std::vector<float> realMoneyTokens;  // prices of entries that are bought and not used yet

    bool hasRealMoneyToken(float price) const;
    int getTotalFinalRanks() const;  // battles won
    int getTotalFinalRounds() const;
    std::int64_t getTotalCoinsWon() const;
    static void describe(Fields<BattleUserData>& f);
};
using BattleEntry = BattleUserData::BattleEntry;

}
