/*
 * Ties the battle's events and its shot action to their type names, as subtypes of the general
 * ones, and answers from a stage's table where a player stands and whether they go on.
 */
#include "features/battles/BattleMatchEvents.h"

namespace Game {

template <class T>
using BattleEventOf = SubtypeOf<MatchEvent, T>;
static const BattleEventOf<BattleStageEvent> battleStageEvent("StageEvent");  // the only name that differs
static const BattleEventOf<BattleMatchStartedEvent> battleMatchStartedEvent("BattleMatchStartedEvent");
static const BattleEventOf<BattleMatchCompleteEvent> battleMatchCompleteEvent("BattleMatchCompleteEvent");
static const BattleEventOf<BattleStageStartedEvent> battleStageStartedEvent("BattleStageStartedEvent");
static const BattleEventOf<BattleStageInputStartedEvent> battleInputStartedEvent("BattleStageInputStartedEvent");
static const BattleEventOf<BattleStageResultsEvent> battleStageResultsEvent("BattleStageResultsEvent");
static const BattleEventOf<BattleStageCompleteEvent> battleStageCompleteEvent("BattleStageCompleteEvent");
static const BattleEventOf<BattleStageRankingUpdatedEvent> battleRankingEvent("BattleStageRankingUpdatedEvent");
static const BattleEventOf<BattleStageLeaderboardUpdatedEvent> battleBoardEvent("BattleStageLeaderboardUpdatedEvent");
static const SubtypeOf<UserMatchAction, BattleUserShotTakenAction> battleShotAction("BattleUserShotTakenAction");

const BattleStageLeaderboard::Row* BattleStageLeaderboard::find(const std::string& userId) const {
    // Goes through the rows in order and takes the first with this id.
    const auto row = std::ranges::find(rows, userId, &Row::userId);
    return row == rows.end() ? nullptr : &*row;
}
bool BattleStageLeaderboard::isAdvancing(const std::string& userId) const {
    const Row* row = find(userId);
    // A player without a row, or with a row but no rank, gets 0, which the next line doesn't count
    // as a place.
    const int rank = row ? row->rank.value_or(0) : 0;
    // With a `maxAdvancingRank` of 10, rank 10 goes on and rank 11 doesn't, unless listed by id.
    // The list counts even for a player without a row.
    return (rank > 0 && rank <= maxAdvancingRank) || std::ranges::count(additionalAdvancingUsers, userId) > 0;
}

}
