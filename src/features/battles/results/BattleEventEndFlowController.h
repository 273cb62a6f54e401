#pragma once
#include "features/battles/results/BattleRewardsProcessor.h"
#include "features/battles/windows/BattleWindows.h"
#include "ui/views/UIScreen.h"

namespace Game {

// The pages at the end of a battle: how the player has done, the bag, and what the result means for the club and for
// the cup or league. The battles' home follows. A player who has not seen the standings yet gets those instead, and may
// stay there until somebody has won. Whatever fails on the way is left out.
class BattleEventEndFlowController final : public UIScreen {
public:
    Promise<> onBackButton() override;
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void beginShow() override;
    void beginHide() override;
    static void describe(Fields<BattleEventEndFlowController>& f);

private:
    void askForClubs();
    void fillResults();
    void showPages();
    void tellResult(std::optional<int> rank) const;
    std::optional<BattleVIPEventResultsLoadData> comparison() const;  // with the featured players; or none
    std::optional<int> rank() const;
    Promise<> see(UIView* page, const ViewData& data);  // resolves when the page has closed, or could not open
    Promise<> collectReward();
    Promise<> showClubs();
    void showStandings();
    void leave();

    BattleEventEndFlowLoadData loadData;
    EventResultsLoadData eventResultsLoadData;
    BattleRewardsProcessor::Grant rewardGranted;  // none when nothing was won, or when it did not come
    int extraClubPoints = 0;

    Ref<UILayer> subViews;
    Ref<UIView> vipResults, eventResults, clubEventResults, eventStandings;
};

}
