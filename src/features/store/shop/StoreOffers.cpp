/*
 * Shows the special offers as pages in one row. StoreOffersRow wraps each item of its shelf in a
 * StoreOfferModel for the scroll list, and the card's show fills in texts, price and parts from
 * that model. A periodic ping keeps the times on the card current. Taps, page turns and failed
 * pictures go to the StoreScreenController, which is looked up among the nodes above at the moment
 * of use; without one they have no effect there.
 */
#include "features/store/shop/StoreOffers.h"

#include "core/events/Hear.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "engine/blueprint/States.h"
#include "features/store/shop/StoreScreenController.h"
#include "net/PeriodicPing.h"
#include "ui/localization/LocManager.h"
#include "ui/theme/UISounds.h"

namespace Game {

static const ComponentClass<StoreSpecialItemController> specialItemClass("StoreSpecialItemController");
static const ComponentClass<StoreSpecialOfferController> specialOfferClass("StoreSpecialOfferController");
static const ComponentClass<StoreOffersRow> storeOffersRowClass("StoreOffersRow");

// --- one thing

void StoreSpecialItemController::describe(Fields<StoreSpecialItemController>& f) {
    f("itemImage", &StoreSpecialItemController::itemImage);
    f("itemName", &StoreSpecialItemController::itemName);
    f("itemQuantity", &StoreSpecialItemController::itemQuantity);
    f.method("look", &StoreSpecialItemController::look);
}

void StoreSpecialItemController::setItemDefn(const StoreItem& offer, const StoreItemDefn::ItemInfo& item) {
    storeItemDefn = offer;
    itemInfo = item;
    const OfferPart part = partOf(item);
    showPicture(part, *itemImage);
    itemName->setText(part.name);
    itemQuantity->node().setActive(!part.amount.empty());
    itemQuantity->setText(part.amount);
}

void StoreSpecialItemController::look() {
    // The whole offer goes along with the tapped part, because the preview takes its price from
    // the offer.
    if (auto* store = node().findAbove<StoreScreenController>()) store->lookAt(storeItemDefn, itemInfo);
}

void showParts(const StoreItem& offer, const std::vector<Ref<StoreSpecialItemController>>& places, Label& list) {
    // Stands in for the parts when the offer is null or has no metadata. fillPlaces still runs
    // then, with nothing to place, so a reused view does not keep its old parts.
    static const std::vector<StoreItemDefn::ItemInfo> none;
    const auto& parts = offer && offer->metadata ? offer->metadata->items : none;
    fillPlaces(places, parts,
               [&](StoreSpecialItemController& place, const auto& part) { place.setItemDefn(offer, part); });
    list.node().setActive(!parts.empty());
    // partsText needs a real offer. Parts that are not empty prove that there is one.
    if (!parts.empty()) list.setText(partsText(*offer));
}

// --- an offer

void StoreSpecialOfferController::describe(Fields<StoreSpecialOfferController>& f) {
    using C = StoreSpecialOfferController;
    f("discountBadge", &C::discountBadge), f("discountLabel", &C::discountLabel);
    f("offerEndsTimer", &C::offerEndsTimer), f("timerLabel", &C::timerLabel);
    f("tag", &C::tag), f("tagLabel", &C::tagLabel);
    f("titleLabel", &C::titleLabel), f("partsLabel", &C::partsLabel);
    f("backgroundImage", &C::backgroundImage), f("price", &C::price);
    f("specialItems", &C::specialItems);
    f.method("buy", &C::buy);
}

void StoreSpecialOfferController::created() {
    hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) { updateTimer(); });
}

void StoreSpecialOfferController::show(StoreOfferModel& model) {
    // Has to be first: showTag and updateTimer take no arguments and read the kept offer.
    storeItemDefn = model.offer;
    const auto& metadata = *storeItemDefn->metadata;
    // A badge value of 0 stands for no discount.
    discountBadge->setActive(metadata.badgeValue != 0);
    discountLabel->setText(
        translate("store", "discount", {{"value", std::to_string(metadata.badgeValue)}, {"format", "\n"}}));
    showTag();
    titleLabel->setText(titleOf(*storeItemDefn));
    price->setCosts(storeItemDefn->costs);
    // An offer that has yet to start shows its price button, but the button cannot be pressed
    // until show runs again without a start time.
    price->node().getOrAdd<Button>().setInteractable(!comesAt(*storeItemDefn));
    offerEndsTimer->setActive(storeItemDefn->expirationDT.has_value());
    // Has to follow setCosts, because for an offer that has yet to start it replaces the price
    // with the time left. It also spares the player a stale text until the next ping.
    updateTimer();
    showParts(storeItemDefn, specialItems, *partsLabel);
    backgroundImage->node().setActive(!metadata.image.empty());
    if (metadata.image.empty()) return;
    // If the picture of the first offer is missing, all offers are hidden.
    backgroundImage->setImageUrl(metadata.image, this).catchError(this, [this, offer = storeItemDefn](const Failure&) {
        // Reports the captured offer and not storeItemDefn, since show may have put another offer
        // on this card before the failure arrives.
        if (auto* store = node().findAbove<StoreScreenController>()) store->offerPictureFailed(offer);
    });
}

void StoreSpecialOfferController::showTag() {
    const auto& metadata = *storeItemDefn->metadata;
    // A tag key in the metadata wins over the tag's own value. If the key has no text, the tag is
    // hidden; the value is not tried.
    const std::string text =
        metadata.tagLocKey.empty() ? localizedText(metadata.tagValue) : textOr("store", metadata.tagLocKey, "");
    tag->setActive(!text.empty());
    tagLabel->setText(text);
    setState(*tag, metadata.tagType);
}

void StoreSpecialOfferController::updateTimer() {
    // Pings can come before the first show, when there is no offer to read.
    if (!storeItemDefn) return;
    const auto left = [](Instant when) { return TimeUtilFormatter::timeRemainingFormat(when - TimeUtil::now()); };
    // Start and end are independent of each other: an offer with both counts down to its start on
    // the price button and to its end on the timer.
    if (const auto start = comesAt(*storeItemDefn))
        price->setWord(translate("store", "offer-returns", {{"time", left(*start)}}));
    if (storeItemDefn->expirationDT) timerLabel->setText(left(*storeItemDefn->expirationDT));
}

void StoreSpecialOfferController::buy() {
    if (auto* store = node().findAbove<StoreScreenController>(); store && storeItemDefn) store->choose(storeItemDefn);
}

// --- all offers

void StoreOffersRow::describe(Fields<StoreOffersRow>& f) {
    f("offers", &StoreOffersRow::offers);
    f("snap", &StoreOffersRow::snap);
    f("dots", &StoreOffersRow::dots);
}

void StoreOffersRow::created() {
    StoreRow::created();
    snap->onSelectedIndexChangedEvent.subscribe(this, [this](int index) {
        auto* store = node().findAbove<StoreScreenController>();
        // Index changes that come from UpdateImmediateData are dropped here, so they neither count
        // as the player's choice nor make a sound.
        if (isTurning || !store) return;
        store->offerTurned(index);
        UISounds::playSfx("UI_ClickTab");
    });
}

void StoreOffersRow::UpdateImmediateData() {
    std::vector<QorGeneralData::Model> models;
    for (const StoreItem& offer : data()->shelf.items) models.push_back(std::make_shared<StoreOfferModel>(offer));
    // A single offer has nothing to turn to, so both the dots and the sideways scrolling are off.
    dots->setActive(models.size() > 1);
    if (offers->rows().scroll()) offers->rows().scroll()->horizontal = models.size() > 1;
    // Set before the list is refilled, as both the refill and the jump below can change the
    // selected index. It is cleared when the jump has ended, whether or not it succeeded.
    isTurning = true;
    offers->data.ResetItems(std::move(models));
    if (auto* store = node().findAbove<StoreScreenController>())
        snap->GotoIndex(store->firstOffer(data()->shelf.items), Scrolling::AtOnce)
            .finally(this, [this] { isTurning = false; })
            .ifPossible();
}

}
