#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "features/store/RewardUtil.h"

namespace Game {

// One thing that a task pays: its picture, and how many of it. A tap tells more: the window of a ball or a pin, or what
// is in a bag, in the tool tip of the screen around it. It stands on a button with `onClick=onItemPressed`.
class MissionsRewardImage final : public Component {
public:
    bool disableBagDescription = false;  // where a bag's name has no room

    void setData(std::shared_ptr<const IReward> reward);        // none hides it
    void setData(const RewardItem& rewardItem, int index);      // one of all that it holds; beyond them it is hidden
    void setPackIds(const RewardItem& rewardItem);              // whose bags are told of
    void setRewardDescription(const std::string& description);  // in place of the amount, or the name of a bag
    std::int64_t getRewardAmt() const { return lastRewardAmt; }
    void onItemPressed();

    static void describe(Fields<MissionsRewardImage>& f);

private:
    void explainBag(const RewardUtil::AnyBag& bag);
    std::shared_ptr<const IReward> currentSelectedIReward;
    std::int64_t lastRewardAmt = 0;
    std::string clubPackId, pinPackId;
    Ref<WebImage> rewardImage;
    Ref<Label> rewardDescription;
};

}
