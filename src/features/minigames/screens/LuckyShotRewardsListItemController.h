#pragma once
#include "assets/WebImage.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Label.h"
#include "features/store/RewardUtil.h"

namespace Game {

// One thing that comes with a bag: a number of balls, pins or coins.
class RingRewardItem : public Component {
public:
    Ref<WebImage> image;
    Ref<Label> amount;
    static void describe(auto& f) {
        f("image", &RingRewardItem::image);
        f("amount", &RingRewardItem::amount);
    }
};

// The reward for a ring of a small game: its bag, and what comes with it. A tap on a ball tells more about it.
class LuckyShotRewardsListItemController : public Component {
public:
    void updateData(const BagRewardPreview::RewardDefn& reward);
    void onBagPress();  // shows what is in the bag
    static void describe(auto& f) {
        f("bagImage", &LuckyShotRewardsListItemController::bagImage);
        f("items", &LuckyShotRewardsListItemController::items);
        f("itemTemplate", &LuckyShotRewardsListItemController::itemTemplate);
        f.method("onBagPress", &LuckyShotRewardsListItemController::onBagPress);
    }

private:
    RingRewardItem& addItem();
    void addThing(const IReward& thing);
    void addMoney(const std::string& picture, int amount);

    Ref<WebImage> bagImage;
    Ref<Node> items;
    BlueprintRef itemTemplate;
    std::optional<BagRewardPreview::RewardDefn> shown;
};

}
