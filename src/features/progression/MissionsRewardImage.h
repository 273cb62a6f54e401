#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "features/store/RewardUtil.h"

namespace Game {

// One thing that a task or a rank pays: its picture, and how many of it. A tap tells more: the window of a ball or a pin,
// or what is in a bag, in the tool tip of the screen around it. It stands on a button with `onClick=onItemPressed`.
class MissionsRewardImage final : public Component {
public:
    // How a reward of a season stands with the player: a tap says first why he does not get it.
    struct OfSeason {
        bool unlocked = false, canCollect = false, hasPremiumPass = false, isPremium = false;
    };
    bool disableBagDescription = false;  // where a bag's name has no room

    void setData(std::shared_ptr<const IReward> reward);    // none hides it
    void setData(const RewardItem& rewardItem, int index);  // one of all that it holds; beyond them it is hidden
    void setData(const RewardInstance& rewardInstance, int index);
    // All of it in one picture: a bag, or what there is when it is one thing.
    void setSeasonRewardData(const std::optional<RewardItem>& rewardItem, const OfSeason& standing);
    void setPackIds(const RewardItem& rewardItem);              // whose bags are told of
    void setRewardDescription(const std::string& description);  // in place of the amount, or the name of a bag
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
    std::string clubPackId, pinPackId;
    std::optional<OfSeason> season;
    Ref<WebImage> rewardImage;
    Ref<Label> rewardDescription;
};

}
