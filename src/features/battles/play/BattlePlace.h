#pragma once
#include "features/battles/BattleServiceApi.h"

namespace Game {

class BattlePointsUIController;
class PlacementMeter;

// The player's place and points in a stage, as the panels beside the hole show them.
class BattlePlace {
public:
    // Set by the mode before the first stage.
    BattleMatchSessionPointer battle;
    Ref<PlacementMeter> meter;
    Ref<BattlePointsUIController> points;

    void beginStage(int index);
    // Shows what the server has told since. What a shot has changed waits until its ball lies still. Returns whether
    // anything is new.
    bool update(bool isBallFlying);
    // What the next shot has to score to count. The panels may be behind what the server has told.
    int toBeat() const { return toBeat(latest().get()); }
    int shownToBeat() const { return toBeat(shownRanking.get()); }

private:
    using Ranking = BattleStageRankingUpdatedEvent;
    std::shared_ptr<const Ranking> latest() const;  // of this stage, or none yet
    int toBeat(const Ranking* ranking) const;
    void moveMeter();

    int stage = 0, stagePoints = 0;
    std::shared_ptr<const Ranking> shownRanking;
    std::optional<int> userRankCurrent, userRankHighest;  // the highest: while the ball flies
};

}
