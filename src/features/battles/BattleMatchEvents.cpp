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
    const auto row = std::ranges::find(rows, userId, &Row::userId);
    return row == rows.end() ? nullptr : &*row;
}
bool BattleStageLeaderboard::isAdvancing(const std::string& userId) const {
    const Row* row = find(userId);
    const int rank = row ? row->rank.value_or(0) : 0;
    return (rank > 0 && rank <= maxAdvancingRank) || std::ranges::count(additionalAdvancingUsers, userId) > 0;
}

void BattleStageLeaderboard::Row::describe(Fields<Row>& f) {
    f("userId", &Row::userId), f("rank", &Row::rank), f("points", &Row::points), f("shotCount", &Row::shotCount);
    f("holeOutCount", &Row::holeOutCount), f("totalDistances", &Row::totalDistances);
    f("bestShotDistances", &Row::bestShotDistances), f("aimSwingTimeTotal", &Row::aimSwingTimeTotal);
    f("topScores", &Row::topScores), f("baseScore", &Row::baseScore), f("ballId", &Row::ballId);
}
void BattleStageLeaderboard::describe(Fields<BattleStageLeaderboard>& f) {
    f("rows", &BattleStageLeaderboard::rows), f("maxAdvancingRank", &BattleStageLeaderboard::maxAdvancingRank);
    f("additionalAdvancingUsers", &BattleStageLeaderboard::additionalAdvancingUsers);
}
void BattleStageStats::describe(Fields<BattleStageStats>& f) {
    f("scorePercentiles", &BattleStageStats::scorePercentiles);
}
void BattleStageEvent::describe(Fields<BattleStageEvent>& f) {
    f.inherit<MatchEvent>();
    f("stageIndex", &BattleStageEvent::stageIndex);
}
void BattleMatchStartedEvent::describe(Fields<BattleMatchStartedEvent>& f) {
    f.inherit<MatchStartedEvent>();
    f("completedStageLeaderboards", &BattleMatchStartedEvent::completedStageLeaderboards);
}
void BattleMatchCompleteEvent::describe(Fields<BattleMatchCompleteEvent>& f) {
    f.inherit<MatchCompleteEvent>();
    f("cancelled", &BattleMatchCompleteEvent::cancelled);
}
void BattleStageStartedEvent::describe(Fields<BattleStageStartedEvent>& f) {
    f.inherit<BattleStageEvent>();
    f("inputReadyTime", &BattleStageStartedEvent::inputReadyTime);
    f("userLeaderboardRow", &BattleStageStartedEvent::userLeaderboardRow);
    f("leaderboard", &BattleStageStartedEvent::leaderboard);
}
void BattleStageInputStartedEvent::describe(Fields<BattleStageInputStartedEvent>& f) {
    f.inherit<BattleStageEvent>();
    f("inputStartTime", &BattleStageInputStartedEvent::inputStartTime);
    f("inputEndTime", &BattleStageInputStartedEvent::inputEndTime);
}
void BattleStageResultsEvent::describe(Fields<BattleStageResultsEvent>& f) {
    f.inherit<BattleStageEvent>();
    f("stageLeaderboard", &BattleStageResultsEvent::stageLeaderboard);
    f("globalStats", &BattleStageResultsEvent::globalStats);
    f("divisionStats", &BattleStageResultsEvent::divisionStats);
}
void BattleStageCompleteEvent::describe(Fields<BattleStageCompleteEvent>& f) { f.inherit<BattleStageEvent>(); }
void BattleStageRankingUpdatedEvent::describe(Fields<BattleStageRankingUpdatedEvent>& f) {
    f.inherit<BattleStageEvent>();
    using Ranking = BattleStageRankingUpdatedEvent;
    f("rank", &Ranking::rank), f("points", &Ranking::points), f("cutLinePoints", &Ranking::cutLinePoints);
    f("maxPoints", &Ranking::maxPoints), f("topScores", &Ranking::topScores);
}
void BattleStageLeaderboardUpdatedEvent::describe(Fields<BattleStageLeaderboardUpdatedEvent>& f) {
    f.inherit<BattleStageEvent>();
    f("leaderboard", &BattleStageLeaderboardUpdatedEvent::leaderboard);
}
void BattleUserShotTakenAction::describe(Fields<BattleUserShotTakenAction>& f) {
    f.inherit<UserShotTakenAction>();
    f("score", &BattleUserShotTakenAction::score), f("ballId", &BattleUserShotTakenAction::ballId);
    f("aimSwingTime", &BattleUserShotTakenAction::aimSwingTime), f("pinIds", &BattleUserShotTakenAction::pinIds);
}

}
