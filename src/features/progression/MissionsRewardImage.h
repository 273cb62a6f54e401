#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "features/store/RewardUtil.h"

namespace Game {

// One thing that a task or a rank pays: its picture, and how many there are. A tap tells more: it opens the window of a
// ball or a pin, or shows what is in a bag in the tool tip of the screen. It stands on a button with
// `onClick=onItemPressed`.
class MissionsRewardImage final : public Component {
public:
    // What the player can do with a reward of the season. If it cannot be claimed, a tap first says why.
    struct OfSeason {
        bool unlocked = false, canCollect = false, hasPremiumPass = false, isPremium = false;
    };
    bool disableBagDescription = false;  // for places without room for a bag's name

    void setData(std::shared_ptr<const IReward> reward);    // without a reward it is hidden
    void setData(const RewardItem& rewardItem, int index);  // the thing at this index; hidden if there are fewer
    void setData(const RewardInstance& rewardInstance, int index);
    // Shows the whole reward in one picture: a bag, or the thing itself if there is only one.
    void setSeasonRewardData(const std::optional<RewardItem>& rewardItem, const OfSeason& standing);
    // What comes with a task's reward for who has the season pass. A tap offers the pass at its price; without one, the
    // player has it.
    void setPassReward(const RewardInstance& reward, const std::optional<CurrencyPrice>& price);
    void setPackIds(const RewardItem& rewardItem);              // say for which tour its bags are filled
    void setRewardDescription(const std::string& description);  // replaces the amount, or the name of a bag
    std::int64_t getRewardAmt() const { return lastRewardAmt; }
    const std::shared_ptr<const IReward>& getRewardData() const { return currentSelectedIReward; }  // or none
    Vec2 center() const;  // of the picture, in the world
    void onItemPressed();

    static void describe(Fields<MissionsRewardImage>& f);

private:
    void explain();
    void explainBag(const RewardUtil::AnyBag& bag);
    void prompt(const char* key);
    void offerPass();
    std::shared_ptr<const IReward> currentSelectedIReward;
    std::int64_t lastRewardAmt = 0;
    std::string clubPackId, pinPackId;  // of the bags; empty where only their type is known
    bool standsForSeveral = false;      // a bag's picture in place of several things
    std::optional<OfSeason> season;
    std::optional<CurrencyPrice> passPrice;
    Ref<WebImage> rewardImage;
    Ref<Label> rewardDescription;
};

}
