#pragma once
#include "engine/interface/Label.h"
#include "features/store/rewards/FreeRewardItem.h"
#include "ui/views/UIScreen.h"
#include "ui/views/Window.h"

namespace Game {

// Everything that is free: the free bag, codes, and a row of rewards that are earned by watching films. That row is
// hidden if there are no films.
class FreeRewardsScreenController : public UIScreen {
public:
    void OnEnterPromoCodeClicked();

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<FreeRewardsScreenController>& f);

private:
    void updateResetTimerUI();
    void updateProgressiveRewardUI();
    void showTrack(bool isWatchToEarnReady);

    std::vector<Ref<FreeRewardItem>> rewardItems;
    Ref<Node> watchAndEarn;
    Ref<Label> nextAdIn;
};
inline constexpr Window<> freeRewardsScreen{"Blueprints/Screens/MainMenu/FreeRewardsScreen"};

}
