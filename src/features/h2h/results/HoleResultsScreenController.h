#pragma once
#include "features/h2h/results/MatchResults.h"
#include "features/h2h/results/MatchupRows.h"
#include "ui/views/UIScreen.h"

namespace Game {

// After a hole that ended in a tie: another one decides. It goes by itself.
class HoleResultsScreenController final : public UIScreen {
public:
    Promise<> onBackButton() override { return Promise<>::resolved(); }
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<HoleResultsScreenController>& f);

private:
    Ref<MatchupRows> players;
};

}
