#pragma once
#include "features/progression/RewardSeasonServiceApi.h"
#include "features/progression/season/SeasonRewardsList.h"
#include "ui/views/UIView.h"

namespace Game {

// The track of a season, opened at the player's rank. The screen of missions decides whether it is the present
// season or the last one.
class SeasonRewardsViewController final : public UIView {
public:
    void determineRewardSeasonAndUpdate();
    void onPurchaseSeasonRewards();
    void collectAll();

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<SeasonRewardsViewController>& f);

private:
    void goToRank(Scrolling how);
    std::shared_ptr<const RewardSeasonUserData> rewardSeasonUserData;
    std::string shownSeason;
    int shownRank = -1;
    Ref<SeasonRewardsList> seasonRewardsList;
    Ref<Node> noReward;
    Ref<Label> collectAllLabel;
};

}
