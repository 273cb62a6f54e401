/*
 * Turns one store item into a card. setItemDefn keeps the item and picks one of two looks: what
 * isCard accepts becomes an OfferPart in cardOf and is drawn by showCard, while the rest goes to
 * showPack, which also fills the StoreCurrencyController. The bar for owned clubs is drawn from
 * the kept item, both then and whenever a club in the inventory changes. A tap is handed to the
 * StoreScreenController found above this node, which decides what it leads to.
 */
#include "features/store/shop/StoreItemController.h"

#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "features/equipment/InventoryServiceApi.h"
#include "features/equipment/PinServiceApi.h"
#include "features/store/RewardIds.h"
#include "features/store/RewardServiceApi.h"
#include "features/store/StoreUIUtil.h"
#include "features/store/shop/OfferPart.h"
#include "features/store/shop/PurchaseContents.h"
#include "features/store/shop/StoreScreenController.h"
#include "models/User.h"
#include "ui/localization/LocManager.h"
#include "ui/widgets/GolfUIUtil.h"

namespace Game {

static const ComponentClass<StoreCurrencyController> storeCurrencyClass("StoreCurrencyController");

void StoreCurrencyController::describe(Fields<StoreCurrencyController>& f) {
    f("itemName", &StoreCurrencyController::itemName);
    f("itemImage", &StoreCurrencyController::itemImage);
}

void StoreCurrencyController::setItemDefn(const StoreItemDefn& item) {
    const std::string name = titleOf(item);
    itemName->node().setActive(!name.empty());
    itemName->setText(name);
    showPicture({.picture = "Images/store/" + dashed(item.storeItemId)}, *itemImage);
}

static const ComponentClass<StoreItemController> storeItemClass("StoreItemController");

namespace {

// A title in the item's own metadata wins over the shared store text under the key. With neither,
// the name is empty.
std::string nameOr(const StoreItemDefn& item, const std::string& key) {
    return item.metadata->title.empty() ? textOr("store", key, "") : localizedText(item.metadata->title);
}

// Starts with the raw club id as the name, so a club that the inventory service does not find
// still gets a name and a picture path. Its amount stays empty then, which hides the bottom label.
OfferPart clubCard(const DailyClubStoreItemDefn& offer) {
    OfferPart card{.name = offer.clubId, .picture = "Images/clubs/" + offer.clubId};
    const auto club = getService<InventoryServiceApi>().getClubProgressionItem(offer.clubId, 1);
    if (!club) return card;
    card.name = club->getName();
    card.amount = club->getClubTypeName();
    card.ground = groundOf(club->cardType);
    return card;
}

OfferPart masteryPins(const StoreItemDefn& item) {
    const auto& metadata = *item.metadata;
    const auto reward = getService<RewardServiceApi>().rewardItemFromRewardId(item.rewardId);
    // Without a reward for this id the amount is empty, and showCard hides the label for it
    // instead of showing a count of nothing.
    return {.name = nameOr(item, "masteryPinPack"),
            .amount = reward ? StoreUIUtil::timesText(reward->masteryPins) : "",
            .picture = masteryPinPicture(metadata.lockedMastery),
            .pictureUrl = metadata.image};
}

OfferPart specialPins(const StoreItemDefn& item) {
    const auto& metadata = *item.metadata;
    const SpecialPin pin = getSpecialPinFromStoreId(item.storeItemId);
    return {.name = nameOr(item, "specialPinPack." + PinServiceApi::getSpecialPinStoreId(pin)),
            .amount = StoreUIUtil::timesText(metadata.quantity),
            .picture = PinServiceApi::getSpecialPinPath(pin),
            .pictureUrl = metadata.image,
            .ground = groundOf(metadata.bagType)};
}

// The amount serves as the name of coins and gems. What holds both names each, with its picture.
std::string amountOf(const StoreItemDefn& pack) {
    // Goes through the currencies by member pointer and joins those with a positive amount, two
    // spaces apart. A pack with coins but no gems therefore gets one entry and no separator.
    std::string all;
    if (pack.rewardInstance)
        for (auto& each : currencies())
            if (const std::int64_t amount = (*pack.rewardInstance).*each.amount; amount > 0 && each.type)
                all += (all.empty() ? "" : "  ") + StoreUIUtil::priceOnButton({float(amount), *each.type});
    if (!all.empty()) return all;
    // Reached when there is no reward instance, or when it holds no positive amount. The number
    // from amountIn then stands alone, and 0 gives an empty text.
    const std::int64_t amount = amountIn(pack);
    return amount > 0 ? toText(amount, NumberFormat::Thousands) : "";
}

// Reads the metadata without a check, so an item must have it before isCard may let it through to
// here.
OfferPart cardOf(const StoreItemDefn& item) {
    const std::string& type = item.storeItemType;
    const auto& metadata = *item.metadata;
    const std::string bagName = BagTypeUtil::getBagTypeDisplayName(metadata.bagType);
    // A daily club is told by its class and not by its type text, just as in isCard. This has to
    // come before the last line, which would otherwise draw it as special pins.
    if (const auto* club = dynamic_cast<const DailyClubStoreItemDefn*>(&item)) return clubCard(*club);
    if (type == StoreItemType::BALL_PACK) {
        const auto ball = getService<InventoryServiceApi>().getBallProgressionItem(metadata.ballId);
        return {.name = ball ? ball->getName() : "", .amount = "", .ballId = metadata.ballId};
    }
    if (type == StoreItemType::CLUB_PACK)
        return {.name = bagName,
                .amount = translate("common", "label.tour", {{"value", std::to_string(metadata.tour)}}),
                .picture = StoreUIUtil::bagPicture(metadata.bagType),
                .ground = groundOf(metadata.bagType)};
    if (type == StoreItemType::PIN_PACK)
        return {.name = nameOr(item, "pinPack"),
                .amount = bagName,
                .picture = StoreUIUtil::pinBagPicture(metadata.bagType),
                .pictureUrl = metadata.image};
    if (type == StoreItemType::MASTERY_PIN_PACK) return masteryPins(item);
    // Takes whatever no branch above has claimed. A type that is added to isCard needs its own
    // branch in cardOf, or it ends up here as special pins.
    return specialPins(item);
}

bool isCard(const StoreItemDefn& item) {
    static const std::set<std::string_view> cards{StoreItemType::BALL_PACK, StoreItemType::CLUB_PACK,
                                                  StoreItemType::PIN_PACK, StoreItemType::MASTERY_PIN_PACK,
                                                  StoreItemType::SPECIAL_PIN_PACK};
    return cards.contains(item.storeItemType) || dynamic_cast<const DailyClubStoreItemDefn*>(&item);
}

}

void StoreItemController::describe(Fields<StoreItemController>& f) {
    f("ground", &StoreItemController::ground);
    f("itemImage", &StoreItemController::itemImage);
    f("itemName", &StoreItemController::itemName);
    f("bottomLabel", &StoreItemController::bottomLabel);
    f("price", &StoreItemController::price);
    f("owned", &StoreItemController::owned);
    f("ownedBar", &StoreItemController::ownedBar);
    f("ownedLabel", &StoreItemController::ownedLabel);
    f("storeCurrencyController", &StoreItemController::storeCurrencyController);
    f.method("buy", &StoreItemController::buy);
}

void StoreItemController::created() {
    Component::created();
    // The event can arrive before setItemDefn has run; showOwned then finds no item and hides its
    // block.
    hear<InventoryClubUpdatedEvent>(this, [this](const InventoryClubUpdatedEvent&) { showOwned(); });
}

void StoreItemController::setItemDefn(const StoreItem& item) {
    // Has to come before showOwned, which reads the kept item and not the parameter.
    storeItemDefn = item;
    showOwned();
    isCard(*item) ? showCard(cardOf(*item)) : showPack(*item);
    if (item->storeItemType == StoreItemType::BALL_PACK)
        price->setWord(translate("common", "buy"));  // its window has a price for each pack
    else
        price->setCosts(item->costs);
}

void StoreItemController::showCard(const OfferPart& card) {
    showPicture(card, *itemImage);
    ground->setColor(colorOf(card.ground));
    itemName->setText(card.name);
    bottomLabel->node().setActive(!card.amount.empty());
    bottomLabel->setText(card.amount);
}

// Coins and gems, and all types that have no look of their own here.
void StoreItemController::showPack(const StoreItemDefn& item) {
    using enum OfferPart::Ground;
    // Only a premium pack gets the ground for gems; each other type that lands here, known or not,
    // gets the one for coins.
    ground->setColor(colorOf(item.storeItemType == StoreItemType::PREMIUM_PACK ? Gems : Coins));
    itemName->setText(amountOf(item), Marks::Read);
    storeCurrencyController->setItemDefn(item);
}

void StoreItemController::showOwned() {
    // The cast gives null for an empty item as well as for one that is not a daily club, so both
    // cases end with the block hidden.
    const auto* offer = dynamic_cast<const DailyClubStoreItemDefn*>(storeItemDefn.get());
    const auto club = offer ? getService<InventoryServiceApi>().getUserInventoryClub(player(), offer->clubId) : nullptr;
    owned->setActive(club && club->config);
    // The lines below dereference the club and its config, so a card without them has to leave
    // here.
    if (!owned->isActive()) return;
    // There is nothing to lock at the highest level. The bar is then full and the label says so
    // instead of giving numbers.
    const auto next = club->config->nextLevelClubProgressionItem.lock();
    // The divisor is at least 1, so a next level that asks for 0 cards causes no division by zero,
    // and the share stops at 1. With 30 of 40 cards the bar is at 0.75; with 50 of 40 it is full,
    // while the label still reads 50/40.
    ownedBar->setShareAtOnce(next ? std::min(float(club->upgradePoints) / float(std::max(next->instances, 1)), 1.0f)
                                  : 1);
    const auto text = [](int number) { return toText(number, NumberFormat::Thousands); };
    ownedLabel->setText(next ? text(club->upgradePoints) + "/" + text(next->instances)
                             : translate("inventory", "club.max-level"));
}

void StoreItemController::buy() {
    if (auto* store = node().findAbove<StoreScreenController>(); store && storeItemDefn) store->choose(storeItemDefn);
}

}
