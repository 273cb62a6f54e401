/*
 * Follows the session's latest ranking event and moves the meter and the points to match it.
 * beginStage has to run first in each stage, because latest() uses its index to ignore events of
 * other stages. After that update() can be called again and again: it compares event pointers, and
 * while a ball flies it leaves shownRanking alone, so the same event still counts as new once the
 * ball lies still.
 */
#include "features/battles/play/BattlePlace.h"

#include "features/battles/BattleHud.h"
#include "play/ui/PlacementMeter.h"

namespace Game {

std::shared_ptr<const BattleStageRankingUpdatedEvent> BattlePlace::latest() const {
    const auto& ranking = battle->lastBattleStageRankingUpdatedEvent;
    return ranking && ranking->stageIndex == stage ? ranking : nullptr;
}

void BattlePlace::beginStage(int index) {
    stage = index;
    shownRanking = latest();
    stagePoints = shownRanking ? shownRanking->points : 0;
    userRankCurrent = shownRanking ? shownRanking->rank : std::nullopt;
    userRankHighest.reset();
    const bool isLast = battle->isLastStage(stage);
    const int players = battle->maxPlayersForStage(stage);
    meter->reset();
    // Without a rank the player starts at the last place. In the last stage the cut line equals
    // the number of players, so nobody lies beyond it.
    meter->updatePlacementMeter(players, userRankCurrent.value_or(players), players,
                                isLast ? players : battle->getStageConfig(stage).cutLine);
    meter->toggleCutZoneRect(!isLast);
    points->setPointsUI(stagePoints);
}

bool BattlePlace::update(bool isBallFlying) {
    const auto ranking = latest();
    if (!ranking || ranking == shownRanking) return false;
    if (isBallFlying) {
        // A smaller rank is better, so ranks of 12, 8 and 10 during one flight leave 8 here.
        if (ranking->rank) userRankHighest = std::min(*ranking->rank, userRankHighest.value_or(*ranking->rank));
        return false;
    }
    shownRanking = ranking;
    moveMeter();
    const int before = std::exchange(stagePoints, ranking->points);
    if (before != stagePoints) points->updatePointsUI(stagePoints, before).ifPossible();
    return true;
}

void BattlePlace::moveMeter() {
    const auto rank = shownRanking->rank;
    if (!rank || rank == userRankCurrent) return;
    userRankCurrent = rank;
    const int highest = std::exchange(userRankHighest, std::nullopt).value_or(*rank);
    // With 8 reached in flight and 10 as the final rank, the meter is given both; otherwise the
    // final rank is enough.
    if (highest < *rank)
        meter->setHighestAndCurrentRank(*rank, highest);
    else
        meter->setCurrentRank(*rank);
}

// Until as many shots have scored as count, each one adds all its points.
int BattlePlace::toBeat(const Ranking* ranking) const {
    const int counting = battle->division.config->topScoreCount;
    // With three scores counting and two made, the answer is 0; from the third on, the first entry
    // of topScores is the threshold.
    const bool isFull = ranking && counting > 0 && int(ranking->topScores.size()) >= counting;
    return isFull ? ranking->topScores.front() : 0;
}

}
