/*
 * Fills the section headings and the season pass cards in the store's list. A heading works out
 * its remaining time from the shelf's renewedAt, once when its data arrives and again at each
 * periodic ping. A pass card compares its item id with the running season's passPriceStoreItemId,
 * both when it is filled and when it is tapped, to tell the pass alone from the pass with ranks.
 */
#include "features/store/shop/StoreRows.h"

#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "engine/math/Palette.h"
#include "features/progression/RewardSeasonUserData.h"
#include "features/progression/SeasonPassWindow.h"
#include "models/User.h"
#include "net/PeriodicPing.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<StoreSectionController> storeSectionClass("StoreSectionController");
static const ComponentClass<StoreItemsRow> storeItemsRowClass("StoreItemsRow");
static const ComponentClass<StoreSeasonItemController> storeSeasonItemClass("StoreSeasonItemController");
static const ComponentClass<StoreSeasonRow> storeSeasonRowClass("StoreSeasonRow");
static const ComponentClass<StoreList> storeListClass("StoreList");

// Only the first item of each shelf is compared, so rows whose later items differ still count as
// the same place. Both shelves need at least one item, as items[0] is read without a check.
bool StoreRowData::isSamePlace(const StoreRowData& other) const {
    return templateName == other.templateName && shelf.section == other.shelf.section &&
           shelf.items[0]->storeItemId == other.shelf.items[0]->storeItemId;
}

void StoreSectionController::describe(Fields<StoreSectionController>& f) {
    f("sectionHeader", &StoreSectionController::sectionHeader);
    f("timerLabel", &StoreSectionController::timerLabel);
    f("timer", &StoreSectionController::timer);
}

void StoreSectionController::created() {
    StoreRow::created();
    hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) { updateTimer(); });
}

void StoreSectionController::UpdateImmediateData() {
    sectionHeader->setText(data()->shelf.title);
    timer->setActive(data()->shelf.renewedAt.has_value());
    // Called at once, so that a reused heading does not show its old time until the next ping.
    updateTimer();
}

void StoreSectionController::updateTimer() {
    // A ping can come before the row has data, and not every shelf has a time of renewal.
    if (!data() || !data()->shelf.renewedAt) return;
    const Duration left = *data()->shelf.renewedAt - TimeUtil::now();
    const std::string time = TimeUtilFormatter::timeRemainingFormat(left);
    if (data()->shelf.section == StoreSection::CRESTAL_PASS)  // the pass ends with its season
        timerLabel->setText(translate("store", "label.season-expiration", {{"value", time}}));
    else
        timerLabel->setText(left > Duration() ? translate("store", "label.clubs-refresh", {{"value", time}})
                                              : translate("store", "label.fetching"));
}

// --- the pass of the season

void StoreSeasonItemController::describe(Fields<StoreSeasonItemController>& f) {
    using I = StoreSeasonItemController;
    f("ground", &I::ground), f("backgroundImage", &I::backgroundImage);
    f("itemName", &I::itemName), f("price", &I::price);
    f.method("open", &I::open);
}

// Gives null when no season is active. The callers ask anew each time and do not keep the pointer,
// as the season can change in between.
static const RewardSeasonConfig* runningSeason() {
    const User& user = player();
    return user.rewardSeason->activeEntry ? user.rewardSeason->activeEntry->config.get() : nullptr;
}

void StoreSeasonItemController::setItemDefn(const StoreItem& item) {
    storeItemDefn = item;
    itemName->setText(titleOf(*item));
    price->setCosts(item->costs);
    const auto* season = runningSeason();
    // Without a running season the name and price are already in place, but the ground and picture
    // stay as they were.
    if (!season) return;
    const bool isAlone = item->storeItemId == season->passPriceStoreItemId;
    backgroundImage->setImageUrl(isAlone ? season->metadata.storeImageUrl : season->metadata.storeBundleImageUrl)
        .ifPossible();
    const std::string& color = isAlone ? season->metadata.storeButtonColor1 : season->metadata.storeButtonColor2;
    // A colour that cannot be read leaves the ground with the one it has.
    if (const auto chosen = readHexColor(color)) ground->setColor(*chosen);
}

void StoreSeasonItemController::open() {
    const auto* season = runningSeason();
    // The season may have ended since the card was filled; the tap then does nothing.
    if (!season || !storeItemDefn) return;
    using enum SeasonPassLoadData::Offers;
    const bool isAlone = storeItemDefn->storeItemId == season->passPriceStoreItemId;
    openWindow(missionsPurchasePassModal, {.type = isAlone ? Pass : PassWithRanks});
}

}
