/*
 * Handles a chosen store item up to the end of its purchase. choose opens a window for daily clubs
 * and balls and sends the rest to buy; after a successful purchase, showPurchasedItem presents a
 * bag where one is due, and settleNeed runs once the bought things have flown to their place.
 * lookAt buys nothing itself and only opens previews. The optional purchasePromise in loadData
 * links these steps to whoever opened the store for lack of a currency.
 */
#include "account/UserServiceApi.h"
#include "analytics/AnalyticsUtils.h"
#include "features/equipment/BallWindows.h"
#include "features/equipment/ClubWindows.h"
#include "features/equipment/InventoryServiceApi.h"
#include "features/equipment/PinWindows.h"
#include "features/store/BagOpening.h"
#include "features/store/Purchase.h"
#include "features/store/StoreWindows.h"
#include "features/store/shop/StoreScreenController.h"
#include "models/GameDataServiceApi.h"
#include "ui/views/UIManager.h"

// What a tap in the store leads to: a window for that item, or a purchase and what comes after it.
namespace Game {

namespace {

std::shared_ptr<BallProgressionItem> ballOf(const std::string& id) {
    return getService<InventoryServiceApi>().getBallProgressionItem(id);
}

void tellLookedAt(const std::string& ballId) {
    // A ball that the inventory does not find has no name to report, so nothing is sent.
    if (const auto ball = ballOf(ballId)) AnalyticsUtils::sendAnalyticsViewStoreItem(ball->getName(), "ball");
}

// Whether a window shows what was bought. Coins and gems fly to the wallet instead, and an offer of one kind of clubs,
// pins or tickets has shown them before.
bool isRevealed(const StoreItemDefn& item) {
    namespace Type = StoreItemType;
    const std::string& type = item.storeItemType;
    if (type == Type::CLUB_PACK || type == Type::PIN_PACK || type == Type::MASTERY_PIN_PACK ||
        type == Type::SPECIAL_PIN_PACK)
        return true;
    // An offer without metadata or without parts has nothing to show in a window.
    if (type != Type::SPECIAL_OFFER || !item.metadata || item.metadata->items.empty()) return false;
    if (item.metadata->items.size() > 1) return true;
    // Only an offer with exactly one part gets here. Balls and special pins fall to the default
    // and are revealed, as is any type added later, unless it is listed with the others.
    switch (item.metadata->items[0].itemType) {
        using enum StoreItemDefn::ItemType;
        case Clubs:
        case Virtual:
        case Premium:
        case Tickets:
        case Pins: return false;
        default: return true;
    }
}

// Goes by the type of the pack and not by its contents. A special offer that includes gems
// therefore does not answer a need for gems, and settleNeed treats it as something else.
bool answers(const StoreItemDefn& item, CurrencyType need) {
    namespace Type = StoreItemType;
    return (need == CurrencyType::Premium && item.storeItemType == Type::PREMIUM_PACK) ||
           (need == CurrencyType::Virtual && item.storeItemType == Type::VIRTUAL_PACK) ||
           (need == CurrencyType::MasteryPins && item.storeItemType == Type::MASTERY_PIN_PACK);
}

}

void StoreScreenController::choose(const StoreItem& item) {
    // Taps on items are ignored in every other stage, so none of the windows or purchases below
    // can start then.
    if (stage != Stage::Open) return;
    if (item->storeItemType == StoreItemType::DAILY_CLUB) {
        openWindow(clubUpgradeModal, {.storeItemDefn = item});
    } else if (item->storeItemType == StoreItemType::BALL_PACK) {
        const std::string& ball = item->metadata->ballId;
        openWindow(ballInfoModal,
                   {.ballProgressionItem = ballOf(ball), .whereSelected = "Store", .forceIsPurchaseable = true});
        tellLookedAt(ball);
    } else {
        buy(item);
    }
}

void StoreScreenController::lookAt(const StoreItem& offer, const StoreItemDefn::ItemInfo& part) {
    using enum StoreItemDefn::ItemType;
    if (part.itemType == Pins) return previewPin(part.pinId, part.quantity);
    if (part.itemType == Balls) {
        previewBall(part.ballId, part.quantity, "store");
        return tellLookedAt(part.ballId);
    }
    if (part.itemType == SpecialPins) {
        openWindow(specialPinModal, {.specialPinType = part.specialPinType, .pinCount = part.quantity});
        return;
    }
    ConfirmPurchaseLoadData preview;
    // The preview has room for one cost, so it takes the first. An offer without costs leaves the
    // field as it was made.
    if (!offer->costs.empty()) preview.cost = offer->costs[0];
    preview.storeItemDefn = offer;
    preview.rewardItem = part;
    openWindow(confirmPurchaseModal, std::move(preview));
}

void StoreScreenController::buy(const StoreItem& item) {
    purchase(this, {.item = item, .itemType = "store_item", .location = "Store", .openStoreScreen = this})
        .then(this,
              [this, item](const Purchased& bought) {
                  showPurchasedItem(item, bought);
                  // Shared, so that the copy in the inner callback keeps the lock alive after this
                  // callback has returned, until the flight is over.
                  auto lock = std::make_shared<InputLock>("STORE_ANIMATION_LOCK", false);
                  bought.hasFlown.then(this, [this, lock, item] {
                      lock->release();
                      // Comes after the flight because it may dismiss the store, which would cut
                      // the animation short.
                      settleNeed(item);
                  });
              })
        .orTold();
}

void StoreScreenController::showPurchasedItem(const StoreItem& item, const Purchased& bought) {
    // Comes before the early return below, so that it also happens for offers that open no bag.
    if (item->storeItemType == StoreItemType::SPECIAL_OFFER)
        getService<StoreServiceApi>().deleteForceShowHiddenItem(item->storeItemId);
    if (!isRevealed(*item)) return;
    // The metadata is read without a check here. isRevealed has checked it for special offers
    // only, so the pack types that it accepts must bring their own.
    showClosedBag({.mysteryBagType = item->metadata->bagType,
                   .storeItemType = item->storeItemType,
                   .rewardedItems = {bought.rewardedItem},
                   .previousUserClubAndBallIds = bought.previousUserClubAndBallIds,
                   .locationOpened = "store",
                   .rewardSource = "store",
                   .bagImageUrl = item->metadata->bagImage});
}

// A player who came for a currency goes back once there is enough of it. A player who buys something else instead has
// changed plans, and stays.
void StoreScreenController::settleNeed(const StoreItem& item) {
    // Without a promise nobody waits for a currency, and the store simply stays open.
    if (!loadData || !loadData->purchasePromise) return;
    const auto& need = loadData->currencyInNeed;
    if (need && answers(*item, need->currency)) {
        purchasedItem = item;
        // If 500 are needed and a pack brings the player to 400, the store stays open and the
        // promise stays pending; another 100 makes 500, which is enough, and the store closes.
        if (double(balanceOf(player(), need->currency)) >= double(need->price)) dismiss();
        return;
    }
    // The promise is taken out of loadData before it is rejected, so later purchases in the same
    // visit return at the top and cannot reject it again.
    const auto promise = *std::exchange(loadData->purchasePromise, std::nullopt);
    promise.rejectIfPending(NonFatalException("the player has bought something else"));
}

}
