#include "features/minigames/screens/LuckyShotRewardsListItemController.h"

#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "features/equipment/InventoryServiceApi.h"
#include "ui/modals/SmallInfoPopup.h"
#include "ui/views/UIManager.h"
#include "ui/widgets/GolfUIUtil.h"

namespace Game {

static const ComponentClass<RingRewardItem> ringRewardItemClass("RingRewardItem");
static const ComponentClass<LuckyShotRewardsListItemController> ringRewardClass("LuckyShotRewardsListItemController");

void LuckyShotRewardsListItemController::describe(Fields<LuckyShotRewardsListItemController>& f) {
    f("bagImage", &LuckyShotRewardsListItemController::bagImage);
    f("items", &LuckyShotRewardsListItemController::items);
    f("itemTemplate", &LuckyShotRewardsListItemController::itemTemplate);
    f.method("onBagPress", &LuckyShotRewardsListItemController::onBagPress);
}

static std::string times(std::int64_t amount) { return "X " + toText(amount, NumberFormat::Thousands); }

void LuckyShotRewardsListItemController::updateData(const BagRewardPreview::RewardDefn& reward) {
    shown = reward;
    bagImage->node().setActive(reward.clubDefn.has_value());
    if (reward.clubDefn)
        (void)bagImage->setResourceImageDefaultOnFail("Images/bags/mysteryBag_" +
                                                      std::string(enumText(reward.clubDefn->bagType)));
    items->destroyChildren();
    if (reward.ballDefn) std::ranges::for_each(reward.ballDefn->balls, [this](auto& ball) { addBall(ball); });
    if (reward.pinDefn) std::ranges::for_each(reward.pinDefn->pins, [this](auto& pin) { addPin(pin); });
    if (reward.coins > 0) addPicture("coin", "x" + toText(reward.coins, NumberFormat::Thousands));
    if (reward.premium > 0) addPicture("gem", "x" + toText(reward.premium, NumberFormat::Thousands));
}

RingRewardItem& LuckyShotRewardsListItemController::add(std::string amount) {
    auto& item = *itemTemplate.instantiate(items.get()).get<RingRewardItem>();
    item.amount->setText(std::move(amount));
    return item;
}

void LuckyShotRewardsListItemController::addPicture(const std::string& path, std::string amount) {
    (void)add(std::move(amount)).image->setResourceImageDefaultOnFail(path);
}

void LuckyShotRewardsListItemController::addBall(const BagRewardPreview::Amount& ball) {
    (void)GolfUIUtil::loadBallImageSetDefaultOnFail(ball.id, add(times(ball.amount)).image.get());
}

void LuckyShotRewardsListItemController::addPin(const BagRewardPreview::Amount& pin) {
    if (const auto item = getService<InventoryServiceApi>().getPinProgressionItem(pin.id))
        addPicture(item->getSpritePath(), times(pin.amount));
}

void LuckyShotRewardsListItemController::onBagPress() {
    if (!shown || !shown->clubDefn) return;
    std::string inside;
    const std::pair<const char*, int> cards[] = {
        {"common", shown->getNumCommon()}, {"rare", shown->getNumRare()}, {"epic", shown->getNumEpic()}};
    for (auto& [rarity, count] : cards)
        if (count > 0)
            inside += (inside.empty() ? "" : "\n") + translate("common", rarity) + ": " + std::to_string(count);
    UIManager::instance()->loadViewIntoLayer(
        "Blueprints/Modals/SmallInfoPopup", LayerType::Popups,
        SmallInfoPopup::LoadData{BagTypeUtil::getBagTypeDisplayName(shown->clubDefn->bagType), inside});
}

}
