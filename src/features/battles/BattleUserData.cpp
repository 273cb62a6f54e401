/*
 * Names the fields of a player's battle record, and adds up the statistics of the divisions into
 * totals. The totals are worked out from stats at each call, so they hold for the document that is
 * there at that moment.
 */
#include "features/battles/BattleUserData.h"

#include <algorithm>

#include "engine/describe/Fields.h"

namespace Game {

void BattleUserData::ActiveMatchData::describe(Fields<ActiveMatchData>& f) {
    using A = ActiveMatchData;
    f("matchToken", &A::matchToken);
    f("consumedBallStageIndex", &A::consumedBallStageIndex), f("consumedBallId", &A::consumedBallId);
    f("consumedPinsStageIndex", &A::consumedPinsStageIndex), f("consumedPinIds", &A::consumedPinIds);
}
void BattleUserData::BattleEntry::describe(Fields<BattleEntry>& f) {
    f("battleId", &BattleEntry::battleId), f("battleMatchId", &BattleEntry::battleMatchId);
    f("division", &BattleEntry::division), f("startTime", &BattleEntry::startTime);
    f("rewardDefnId", &BattleEntry::rewardDefnId), f("activeMatch", &BattleEntry::activeMatch);
}
void BattleUserData::BattleDivisionStats::describe(Fields<BattleDivisionStats>& f) {
    f("finalRankCounts", &BattleDivisionStats::finalRankCounts);
    f("finalRoundCount", &BattleDivisionStats::finalRoundCount), f("coinsWon", &BattleDivisionStats::coinsWon);
}
void BattleUserData::describe(Fields<BattleUserData>& f) {
    f("activeEntries", &BattleUserData::activeEntries), f("completedEntries", &BattleUserData::completedEntries);
    f("stats", &BattleUserData::stats), f("realMoneyTokens", &BattleUserData::realMoneyTokens);
}

// The prices are compared as exact floats, so the caller has to pass the very value that was
// stored, not one reckoned anew.
bool BattleUserData::hasRealMoneyToken(float price) const { return std::ranges::count(realMoneyTokens, price) > 0; }

// Only the count for place 1 is added, and get() gives null for a division without one. Counts of
// {1: 2, 2: 5} and {3: 1} make 2.
int BattleUserData::getTotalFinalRanks() const {
    int wins = 0;
    for (auto& [division, its] : stats)
        if (const int* won = its.finalRankCounts.get(1)) wins += *won;
    return wins;
}
int BattleUserData::getTotalFinalRounds() const {
    int rounds = 0;
    for (auto& [division, its] : stats) rounds += its.finalRoundCount;
    return rounds;
}
std::int64_t BattleUserData::getTotalCoinsWon() const {
    std::int64_t coins = 0;
    for (auto& [division, its] : stats) coins += its.coinsWon;
    return coins;
}

}
