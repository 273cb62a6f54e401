/*
 * Fills one entry of a list of rewards with the picture of the bag and a small item for each thing
 * that comes with it. updateData() keeps the reward, throws the old items away and builds new ones
 * from the template, things first and money last. onBagPress() works later from the reward that
 * was kept, and lists the cards in the bag by rarity.
 */
#include "features/minigames/screens/LuckyShotRewardsListItemController.h"

#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/interface/Button.h"
#include "features/equipment/BallWindows.h"
#include "features/equipment/InventoryServiceApi.h"
#include "features/store/RewardUtil.h"
#include "features/store/StoreUIUtil.h"
#include "ui/modals/SmallInfoPopup.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<RingRewardItem> ringRewardItemClass("RingRewardItem");
static const ComponentClass<LuckyShotRewardsListItemController> ringRewardClass("LuckyShotRewardsListItemController");

// What comes with the bag, except coins and gems. Unknown pins are left out.
static ShownRewards thingsOf(const BagRewardPreview::RewardDefn& reward) {
    using namespace RewardUtil;
    ShownRewards all;
    if (reward.pinDefn) {
        for (auto& id : reward.pinDefn->pinPackIds) addPinRewards(all, id);
        // Each single pin, and each ball further down, is wrapped in a reward of its own, so that
        // it gets its own item with its own number.
        for (auto& pin : reward.pinDefn->pins)
            if (getService<InventoryServiceApi>().getPinProgressionItem(pin.id))
                all.push_back(std::make_shared<PinPackItemReward>(std::vector<PinCardPack>{{pin.id, pin.amount}}));
    }
    if (reward.masteryPins > 0) all.push_back(std::make_shared<MasteryPinReward>(reward.masteryPins));
    for (auto& [pin, count] : reward.specialPins)
        all.push_back(std::make_shared<SpecialPinReward>(Map<SpecialPin, int>{{pin, count}}));
    if (reward.ballDefn)
        for (auto& ball : reward.ballDefn->balls)
            all.push_back(std::make_shared<BallPackItemReward>(std::vector<BallCardPack>{{ball.id, ball.amount}}));
    return all;
}

void LuckyShotRewardsListItemController::updateData(const BagRewardPreview::RewardDefn& reward) {
    // A copy, because a tap on the bag comes long after this call.
    shown = reward;
    bagImage->node().setActive(reward.clubDefn.has_value());
    if (reward.clubDefn) bagImage->setResourceImageDefaultOnFail(StoreUIUtil::bagPicture(reward.clubDefn->bagType));
    // Without this, a second call would add its items to those of the first.
    items->destroyChildren();
    for (auto& thing : thingsOf(reward)) addThing(*thing);
    if (reward.coins > 0) addMoney("coin", reward.coins);
    if (reward.premium > 0) addMoney("gem", reward.premium);
}

RingRewardItem& LuckyShotRewardsListItemController::addItem() {
    // The template must carry a RingRewardItem, since the result is dereferenced at once.
    return *itemTemplate.instantiate(items.get()).get<RingRewardItem>();
}

void LuckyShotRewardsListItemController::addThing(const IReward& thing) {
    RingRewardItem& item = addItem();
    // One call does two things: it sets the picture and returns the number for the label.
    item.amount->setText("X " + toText(showRewardPicture(*item.image, thing), NumberFormat::Thousands));
    // Only balls can be tapped. thingsOf() puts exactly one ball into each pack, so front() is the
    // whole of it. The pack is captured by value, because the rewards are gone once updateData()
    // has ended.
    if (const auto* balls = dynamic_cast<const RewardUtil::BallPackItemReward*>(&thing))
        item.node().add<Button>().onClick.subscribe(
            &item, [pack = balls->ballPacks.front()] { previewBall(pack.ball, int(pack.count), "big shot"); });
}

void LuckyShotRewardsListItemController::addMoney(const std::string& picture, int amount) {
    RingRewardItem& item = addItem();
    item.image->setResourceImageDefaultOnFail(picture);
    item.amount->setText(StoreUIUtil::timesText(amount));
}

void LuckyShotRewardsListItemController::onBagPress() {
    // Nothing happens before the first updateData() or for a reward without a bag.
    if (!shown || !shown->clubDefn) return;
    std::string inside;
    const std::pair<const char*, int> cards[] = {
        {"common", shown->getNumCommon()}, {"rare", shown->getNumRare()}, {"epic", shown->getNumEpic()}};
    for (auto& [rarity, count] : cards)
        if (count > 0)
            inside += (inside.empty() ? "" : "\n") +
                      translate("common", "name-and-value",
                                {{"name", translate("common", rarity)}, {"value", std::to_string(count)}});
    openWindow(smallInfoPopup, {BagTypeUtil::getBagTypeDisplayName(shown->clubDefn->bagType), inside});
}

}
