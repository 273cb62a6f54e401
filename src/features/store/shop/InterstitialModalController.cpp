/*
 * Puts an offer before the player and answers with true if the player went on to the store, else
 * false. processInterstitialItem opens the window and returns donePromise, which the window
 * carries in offer. beginLoad finds the store item and turns down expired offers, afterLoad fills
 * the window, and the button leads either to the store or to a purchase. The first to settle
 * donePromise decides the answer, so the order of settling and closing matters throughout. After a
 * purchase the promise is taken out of the window and settled once the contents have been seen.
 */
#include "features/store/shop/InterstitialModalController.h"

#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "core/time/TimeUtil.h"
#include "features/equipment/BallWindows.h"
#include "features/store/BagOpening.h"
#include "features/store/shop/ConfirmPurchaseModalController.h"
#include "features/store/shop/OfferPart.h"
#include "net/PeriodicPing.h"
#include "net/services/BuildSettings.h"
#include "ui/theme/UISounds.h"
#include "ui/views/FlowManager.h"
#include "ui/views/ViewExample.h"
#include "ui/views/WindowOver.h"

namespace Game {

namespace {

const ComponentClass<InterstitialModalController> interstitialClass("InterstitialModalController");

const ViewExample interstitialExample(interstitialModal, [] {
    auto item = std::make_shared<BuyNowInterstitialItem>();
    const auto bag = getService<StoreServiceApi>().getItemsByStoreType(StoreItemType::CLUB_PACK).at(0);
    item->interstitialId = "example", item->storeItemId = bag->storeItemId;
    // The example needs a picture, because loadPicture rejects an item without one.
    item->imageUrl = World::current().part<BuildSettings>().contentUrl + "/images/offers/dawn.png";
    item->description = "Two gold bags and twelve balls for the price of one.";
    return ViewData(InterstitialModalController::LoadData{.interstitialItem = item});
});

}

Promise<bool> processInterstitialItem(const std::shared_ptr<InterstitialItem>& interstitialItem,
                                      const OfferOccasion& occasion) {
    if (!interstitialItem) return Promise<bool>::rejected(NonFatalException("interstitial item is null"));
    InterstitialModalController::LoadData offer{.interstitialItem = interstitialItem, .occasion = occasion};
    // Taken before offer is moved into the window. Both copies stand for the same promise, so what
    // the window settles reaches the caller.
    const Promise<bool> done = offer.donePromise;
    // Over a given screen, a failure to open is passed on as a rejection; without one it counts as
    // the answer false. An offer that has expired therefore fails in the first case and gives
    // false in the second.
    if (occasion.screen)
        openOver(*occasion.screen, interstitialModal, std::move(offer))
            .catchError(detached([done](const Failure& failure) { done.rejectIfPending(failure); }));
    else
        loadWindow(interstitialModal, std::move(offer)).catchError(detached([done](const Failure&) {
            done.resolveIfPending(false);
        }));
    return done;
}

// A bag gets its own look only if it is the single entry and no bagImage is set. One gold bag
// without an image gives gold; the same bag with an image, or two bags, give special.
BagType determineDisplayBag(const StoreItemDefn& storeItemDefn) {
    const auto& metadata = storeItemDefn.metadata;
    if (!metadata || !metadata->bagImage.empty() || metadata->items.size() != 1) return BagType::special;
    const auto& only = metadata->items[0];
    return only.itemType == StoreItemDefn::ItemType::Bag ? only.bagType : BagType::special;
}

void InterstitialModalController::describe(Fields<InterstitialModalController>& f) {
    using M = InterstitialModalController;
    f.inherit<UIScreen>();
    f("backgroundImage", &M::backgroundImage), f("button", &M::button), f("buttonLabel", &M::buttonLabel);
    f("timerLabel", &M::timerLabel), f("timerBox", &M::timerBox), f("descriptionLabel", &M::descriptionLabel);
    f("titleLabel", &M::titleLabel), f("partsLabel", &M::partsLabel), f("specialItems", &M::specialItems);
    f("price", &M::price), f("priceButton", &M::priceButton);
    f.method("onButton", &M::onButton);
    f.method("onClickableSpace", &M::onClickableSpace);
}

// --- life

void InterstitialModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                            const ViewData& restoreState) {
    offer = data.shared<LoadData>();
    if (!offer) return loadPromise.reject(NonFatalException("There is no offer"));
    // Other kinds of offer have no store item and no expiry, so storeItem may be null in a window
    // that has loaded.
    if (const auto* sold = offerAs<PurchaseableInterstitialItem>()) {
        storeItem = getService<StoreServiceApi>().getItemDefn(sold->storeItemId);
        if (!storeItem)
            return loadPromise.reject(NonFatalException("Missing load data or store item '" + sold->storeItemId + "'"));
        expiry = sold->expirationTime;
        // An offer that ends at this very moment counts as expired.
        if (expiry && *expiry <= TimeUtil::now())
            return loadPromise.reject(
                NonFatalException("Offer has expired '" + toText(*expiry - TimeUtil::now()) + "', dont show."));
    }
    // Added before UIScreen::beginLoad, so that the window waits for its picture.
    addLoadDependency(loadPicture());
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

// Loads the picture for the player's language, or else the English one. Without either, the offer has no picture.
Promise<> InterstitialModalController::loadPicture() {
    const InterstitialItem& item = *offer->interstitialItem;
    // This rejection does not pass through ifPossible, unlike the chain below. An item that names
    // no image is thus reported as a failure, while one whose images cannot be fetched is let
    // through.
    if (!item.hasImage())
        return Promise<>::rejected(NonFatalException("Interstitial is missing required background image"));
    return backgroundImage->setImageUrl(item.localizedImageUrl(), this)
        .catchError(this,
                    [this](const Failure&) {
                        return backgroundImage->setImageUrl(offer->interstitialItem->englishImageUrl(), this);
                    })
        .ifPossible();
}

void InterstitialModalController::afterLoad() {
    UIScreen::afterLoad();
    // The starting point for DISPLAY_TIME in tell, taken from the same real-time clock.
    shownSince = world().time.real;
    const bool isBuyNow = offerAs<BuyNowInterstitialItem>();
    const auto* gotoStoreItem = offerAs<GotoStoreInterstitialItem>();
    priceButton->node().setActive(isBuyNow);
    button->node().setActive(gotoStoreItem);
    // storeItem is set here, since beginLoad does not let a sold item through without it.
    if (isBuyNow) price->setCosts(storeItem->costs);
    if (gotoStoreItem) buttonLabel->setText(gotoStoreItem->localizedButtonText());
    const std::string description = offer->interstitialItem->localizedDescription();
    descriptionLabel->node().setActive(!description.empty());
    descriptionLabel->setText(description);
    showContent();
    timerBox->setActive(expiry.has_value());
    if (expiry) {
        // The label is also filled right away, as otherwise it would show no time until the next
        // ping.
        hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) { updateTimer(); });
        updateTimer();
    }
    if (!isBuyNow || !storeItem->metadata) return;
    const auto& items = storeItem->metadata->items;
    const auto found = std::ranges::find(items, StoreItemDefn::ItemType::Balls, &StoreItemDefn::ItemInfo::itemType);
    // Remembers the first lot of balls in a buy-now offer for onClickableSpace. If there is none,
    // ball stays empty and a tap does nothing.
    if (found != items.end()) ball = *found;
}

// Shows the same as the store does.
void InterstitialModalController::showContent() {
    // An offer without a store item has no title, and its label is hidden.
    const std::string title = storeItem ? titleOf(*storeItem) : "";
    titleLabel->node().setActive(!title.empty());
    titleLabel->setText(title);
    showParts(storeItem, specialItems, *partsLabel);
}

void InterstitialModalController::didShow() {
    UIScreen::didShow();
    // The callback is taken out before it is called, so it runs once even if the window is shown
    // again.
    if (const auto tell = std::exchange(offer->occasion.whenShown, {})) tell();
}

void InterstitialModalController::updateTimer() {
    // expiry must be set, which afterLoad checks before it calls this or listens for pings. When
    // the time is up both buttons go dead, but the window stays open and the label keeps its last
    // text.
    const Duration left = *expiry - TimeUtil::now();
    if (left > Duration()) return timerLabel->setText(TimeUtilFormatter::timeRemainingFormat(left));
    button->setInteractable(false);
    priceButton->setInteractable(false);
}

void InterstitialModalController::beginUnload(const ViewPromise& unloadPromise) {
    tell("Dismiss");
    UIScreen::beginUnload(unloadPromise);
    // Closing counts as false only if nothing was settled before: an earlier true from gotoStore
    // stands.
    settle(false);
}
void InterstitialModalController::destroyed() {
    // Covers a window that is destroyed without having been unloaded, so that the caller is not
    // left waiting.
    settle(false);
    UIScreen::destroyed();
}
void InterstitialModalController::settle(bool wentToStore) {
    if (offer) offer->donePromise.resolveIfPending(wentToStore);
}

// --- what the player does

void InterstitialModalController::onButton() {
    tell("Select");
    // afterLoad shows a button only for the two kinds handled here, and what is not a way to the
    // store is taken as a purchase.
    offerAs<GotoStoreInterstitialItem>() ? gotoStore() : buy();
}

void InterstitialModalController::gotoStore() {
    const StoreSection section = getStoreScreenSectionFromItemType(storeItem->storeItemType);
    const bool isOffer = section == StoreSection::SPECIAL_OFFER;
    // The item's id goes along only for the special offers section; for other sections the store
    // opens without a particular item.
    FlowManager::instance()->openStore(section, {}, {}, {}, this, isOffer ? storeItem->storeItemId : "");
    // This has to come before dismiss, because unloading settles the promise with false and the
    // first answer stands.
    settle(true);
    dismiss();
}

void InterstitialModalController::buy() {
    purchase(this, {.item = storeItem,
                    .itemType = offer->interstitialItem->interstitialId,
                    .location = offer->occasion.channel,
                    .fromView = this,
                    .afterFailure = PurchaseOrder::AfterFailure::Closes})
        .then(this,
              [this](const Purchased& bought) {
                  // The item has been bought, so its id is removed from the list of hidden items
                  // that the store is made to show.
                  getService<StoreServiceApi>().deleteForceShowHiddenItem(storeItem->storeItemId);
                  // This takes donePromise out of the window and so must run before dismiss. In
                  // the other order, closing would answer the caller before the contents were
                  // seen.
                  showPurchasedItem(bought);
                  dismiss();
              })
        .orTold();
}

// The promise of this offer is settled only when the player has seen the contents: the coins have flown, or the window
// with the cards has closed.
void InterstitialModalController::showPurchasedItem(const Purchased& bought) {
    // A promise that is already resolved takes its place, so the settle calls on closing have no
    // effect on the real one.
    const Promise<bool> done = std::exchange(offer->donePromise, Promise<bool>::resolved(false));
    Object* lasting = UIManager::instance();  // this window closes before that
    // Plain coins or gems need no bag; the end of their flight is enough. The answer is false in
    // both branches, as a purchase here does not lead to the store.
    if (flyingCurrency(*storeItem)) return bought.hasFlown.done(lasting, [done] { done.resolveIfPending(false); });
    showClosedBag({.mysteryBagType = determineDisplayBag(*storeItem),
                   .rewardedItems = {bought.rewardedItem},
                   .previousUserClubAndBallIds = bought.previousUserClubAndBallIds,
                   .locationOpened = "Interstitial",
                   .rewardSource = "Interstitial",
                   .bagImageUrl = storeItem->metadata->bagImage})
        .then(lasting, [done] { done.resolveIfPending(false); });
}

void InterstitialModalController::onClickableSpace() {
    // Without balls in the offer there is neither a sound nor a preview.
    if (!ball) return;
    UISounds::playSfx("click");
    previewBall(ball->ballId, ball->quantity, "interstitial");
}

void InterstitialModalController::tell(const char* action) const {
    // offer is null when beginLoad was given no data, and there is then nothing to report.
    if (!offer) return;
    const InterstitialItem& item = *offer->interstitialItem;
    // Empty texts are sent as unknown, so the event does not carry blank values.
    const auto known = [](const std::string& text) { return text.empty() ? std::string("unknown") : text; };
    AnalyticsUtils::post("message-of-the-day", {{"MESSAGE_TIME", "Contextual Offer"},
                                                {"MESSAGE_HEADER", "unknown"},
                                                {"MESSAGE_ID", known(item.interstitialId)},
                                                {"MESSAGE_BODY", known(item.localizedDescription())},
                                                {"ACTION", action},
                                                {"image", known(item.imageUrl)},
                                                {"slot", -1},
                                                {"DISPLAY_TIME", toText(seconds(world().time.real - shownSince))}});
}

}
