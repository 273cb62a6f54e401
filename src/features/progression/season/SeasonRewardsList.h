#pragma once
#include "engine/interface/Label.h"
#include "features/progression/MissionsRewardImage.h"
#include "features/progression/RewardSeasonUserData.h"
#include "features/store/PriceLabel.h"
#include "ui/lists/ListViewController.h"

namespace Game {

// A row of a season's track: the titles of its two columns, a rank with its rewards, the way to the next rank, or the
// single row that stands for the vault.
struct SeasonRewardsItemData : ListViewItemData {
    using ListViewItemData::ListViewItemData;
    std::string seasonId;
    RewardSeasonUserData::Entry::Stage stageItem;
    bool canCollectPremiumRewards = false;
    std::optional<RewardItem> standardRewardItem, premiumRewardItem;
    std::optional<SeasonReward> flag;  // stands on the topmost reward that can be claimed
    CurrencyPrice price;               // of the next rank

    const std::optional<RewardItem>& reward(SeasonReward which) const {
        return which == SeasonReward::Standard ? standardRewardItem : premiumRewardItem;
    }
    bool canClaim(SeasonReward which) const { return stageItem.canClaim(which, canCollectPremiumRewards); }
    bool canClaimAny() const { return canClaim(SeasonReward::Standard) || canClaim(SeasonReward::Premium); }
};

using SeasonRewardsItem = ListViewItem<SeasonRewardsItemData>;
using SeasonRewardsList = ListViewController<SeasonRewardsItemData, SeasonRewardsItem>;

// The server counts ranks from 0, players from 1.
inline std::string rankText(int stage) { return std::to_string(stage + 1); }

// The rows from the first rank to the vault. `price` is that of the next rank; without one it is not sold. The row of
// the vault shows the first rank with something that this player can still claim, else the next one to reach.
SeasonRewardsList::Data seasonRows(const RewardSeasonUserData::Entry& entry, const std::optional<CurrencyPrice>& price,
                                   const std::function<std::optional<RewardItem>(const std::string&)>& rewardOf);
// The price of the next rank, in gems for the missing points. Always for the present season.
CurrencyPrice rankUpPrice(const RewardSeasonUserData& data);

// One of the two rewards of a rank, and whether the player can claim it.
class SeasonRewardColumn : public Component {
public:
    void show(const SeasonRewardsItemData& row, SeasonReward which);
    const MissionsRewardImage& picture() const { return *reward; }
    static void describe(Fields<SeasonRewardColumn>& f);

private:
    Ref<MissionsRewardImage> reward;
    Ref<Node> states;
    Ref<Label> condition;
};

class SeasonRewardsRow : public SeasonRewardsItem {
public:
    void onClaimStandard() { claim(SeasonReward::Standard); }
    void onClaimPremium() { claim(SeasonReward::Premium); }
    void onVaultInstructions();
    static void describe(Fields<SeasonRewardsRow>& f);

private:
    void UpdateImmediateData() override;
    void UpdateDirtyData() override { OnUpdateComplete(); }
    void claim(SeasonReward which);

    Ref<Label> stageNumber;
    Ref<SeasonRewardColumn> standard, premium;
};

class SeasonNextRankRow : public SeasonRewardsItem {
public:
    void onPurchaseSeasonRewards();
    static void describe(Fields<SeasonNextRankRow>& f);

private:
    void UpdateImmediateData() override;
    void UpdateDirtyData() override { OnUpdateComplete(); }
    Ref<Label> nextRank;
    Ref<PriceLabel> price;
};

class SeasonHeadRow : public SeasonRewardsItem {  // has only its texts
    void UpdateImmediateData() override {}
    void UpdateDirtyData() override { OnUpdateComplete(); }

public:
    static void describe(Fields<SeasonHeadRow>&) {}
};

}
