#pragma once
#include "assets/WebImage.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Label.h"
#include "models/Rewards.h"

namespace Game {

// One thing beside a bag: so many balls, pins or coins.
class RingRewardItem : public Component {
public:
    Ref<WebImage> image;
    Ref<Label> amount;
    static void describe(Fields<RingRewardItem>& f) {
        f("image", &RingRewardItem::image);
        f("amount", &RingRewardItem::amount);
    }
};

// What a ring of a small game pays: its bag, and what else comes with it.
class LuckyShotRewardsListItemController : public Component {
public:
    void updateData(const BagRewardPreview::RewardDefn& reward);
    void onBagPress();  // tells what is in the bag
    static void describe(Fields<LuckyShotRewardsListItemController>& f);

private:
    RingRewardItem& add(std::string amount);
    void addPicture(const std::string& path, std::string amount);
    void addBall(const BagRewardPreview::Amount& ball);
    void addPin(const BagRewardPreview::Amount& pin);

    Ref<WebImage> bagImage;
    Ref<Node> items;
    BlueprintRef itemTemplate;
    std::optional<BagRewardPreview::RewardDefn> shown;
};

}
