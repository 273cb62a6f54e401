#pragma once
#include "features/battles/BattleStageStates.h"
#include "features/battles/windows/BattleWindows.h"

namespace Game {

// A word about how it went, then the table. Done when the table is there, or will not come: nobody waits for it for
// ever.
class BattleStageResultsState final : public GolfGameState {
public:
    void setData(BattleRoundResultsLoadData data) { loadData = std::move(data); }
    BattleStageResult getStageResult() const;
    bool hasFailed() const { return isTableMissing; }  // then nobody can go on from it by himself
    void onEnterState() override;

protected:
    void load() override {}
    void shutDown(Leaving how) override;

private:
    void showResults();

    BattleRoundResultsLoadData loadData;
    bool isTableMissing = false;
    Tween resultsScreenDelayedCall;
};

}
