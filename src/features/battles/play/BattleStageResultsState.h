#pragma once
#include "features/battles/BattleStageStates.h"
#include "features/battles/windows/BattleWindows.h"

namespace Game {

// First a word about how the stage went, then the table. Done when the table is shown, or when it will not come, so
// that nobody waits for it for ever.
class BattleStageResultsState final : public GolfGameState {
public:
    void setData(BattleRoundResultsLoadData data) { loadData = std::move(data); }
    BattleStageResult getStageResult() const;
    bool hasFailed() const { return isTableMissing; }  // then the player has no button that leads on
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
