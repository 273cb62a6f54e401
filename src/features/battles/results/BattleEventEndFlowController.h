#pragma once
#include "features/battles/results/BattleRewardsProcessor.h"
#include "features/battles/windows/BattleWindows.h"
#include "ui/views/UIScreen.h"

namespace Game {

// The end of a battle for the player: how he has done, his bag, and what it means for his club and for his cup or league.
// Then come the battles, or the standings for who has not seen any yet: there he may stay until somebody has won. Whatever
// fails on the way is left out.
class BattleEventEndFlowController final : public UIScreen {
public:
    Promise<> onBackButton() override;
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void beginShow() override;
    void beginHide() override;
    static void describe(Fields<BattleEventEndFlowController>& f);

private:
    void askForClubs();
    void showPages();
    void tellResult(std::optional<int> rank) const;
    std::optional<BattleVIPEventResultsLoadData> comparison() const;  // with those who were featured; or none
    std::optional<int> rank() const;
    Promise<> see(UIView* page, const ViewData& data);  // resolves when it has gone, or could not come
    Promise<> showClubs();
    void showStandings();
    void leave();

    BattleEventEndFlowLoadData loadData;
    EventResultsLoadData eventResultsLoadData;
    BattleRewardsProcessor::Grant rewardGranted;  // none when he has won nothing, or it did not come
    int extraClubPoints = 0;

    Ref<UILayer> subViews;
    Ref<UIView> vipResults, eventResults, clubEventResults, eventStandings;
};

}
