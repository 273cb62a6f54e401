/*
 * Runs the window in which a club offer from the store is viewed and bought. beginLoad takes the
 * offer from the load data and finds its level 1 club, refresh redraws what depends on the store
 * or the inventory, and afterLoad has that repeated on store updates. A press on the upgrade
 * button goes through spend to buy, whose success leads back to refresh. These steps share offer
 * and club, so beginLoad must have set both before the others run.
 */
#include "account/UserServiceApi.h"
#include "analytics/AnalyticsUtils.h"
#include "core/events/Hear.h"
#include "core/text/Translation.h"
#include "features/equipment/ClubWindows.h"
#include "features/equipment/clubs/InventoryItemPreviewController.h"
#include "features/store/PriceLabel.h"
#include "features/store/Purchase.h"
#include "features/store/Spending.h"
#include "features/store/StoreServiceApi.h"
#include "ui/theme/UISounds.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"
#include "ui/views/UIScreen.h"

namespace Game {

namespace {

// A club that the store offers today: cards for the player's own, or the club itself.
class ClubUpgradeModalController : public UIScreen {
public:
    using LoadData = ClubUpgradeLoadData;

    void onUpgradePress() {
        // Nothing is bought until spend succeeds. The price is the one in the offer as last
        // refreshed.
        spend(this, offer->costs.front(), {.on = offer->clubId, .type = "upgrade", .where = "Store"})
            .then(this, [this] { buy(); })
            .orTold();
    }

    void onComparePress() { openWindow(clubInfoModal, {.clubProgressionItem = club, .whereUpgraded = "Store"}); }

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        const auto* wanted = data.as<LoadData>();
        // Missing load data or another kind of store item leaves offer null, and club with it, so
        // the check below covers these cases too.
        offer = wanted ? std::dynamic_pointer_cast<DailyClubStoreItemDefn>(wanted->storeItemDefn) : nullptr;
        club = offer ? getService<InventoryServiceApi>().getClubProgressionItem(offer->clubId, 1) : nullptr;
        // Later steps read costs.front(), so an offer without a price is refused before anything
        // is drawn.
        if (!club || offer->costs.empty())
            return loadPromise.reject(std::invalid_argument("There is no club on offer"));
        titleLabel->setText(club->getName());
        // The level 1 club is only a starting point: a row replaces it with the player's own level
        // when the club is owned.
        for (auto& row : rows) row->load({.club = club, .showRowLabels = true, .whereUpgraded = "Store"});
        refresh();
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }

    void afterLoad() override {
        UIScreen::afterLoad();
        hear<StoreUserItemsUpdatedEvent>(this, [this](const StoreUserItemsUpdatedEvent&) { refresh(); });
        const OwnedClub selected = getService<InventoryServiceApi>().getSelectedClub(player(), club->clubType);
        // A comparison needs a different club of the same type in play, so the button is hidden if
        // none is selected or if it is this one.
        compareButton->node().setActive(selected && selected->clubId != club->clubId);
        AnalyticsUtils::post(
            "view-store-item",
            {{"ITEM_COST", offer->costs.front().price}, {"ITEM_NAME", offer->clubId}, {"ITEM_TYPE", "club_upgrade"}});
        AnalyticsUtils::sendOneTimeEventIfNecessary("view-store-item-1");
    }

    static void describe(Fields<ClubUpgradeModalController>& f) {
        using M = ClubUpgradeModalController;
        f.inherit<UIScreen>();
        f("titleLabel", &M::titleLabel), f("subTitleLabel", &M::subTitleLabel), f("cardLimitLabel", &M::cardLimitLabel);
        f("priceLabel", &M::priceLabel), f("inventoryItem", &M::inventoryItem), f("upgradeButton", &M::upgradeButton);
        f("compareButton", &M::compareButton), f("rows", &M::rows);
        f.method("onUpgradePress", &M::onUpgradePress), f.method("onComparePress", &M::onComparePress);
    }

private:
    void refresh() {
        const auto onSale = std::dynamic_pointer_cast<DailyClubStoreItemDefn>(
            getService<StoreServiceApi>().getItemDefn(offer->storeItemId));
        // The store's entry may be gone or have no price. The last good offer then stays, so that
        // costs.front() still has something to return.
        if (onSale && !onSale->costs.empty()) offer = onSale;
        const User& user = player();
        const OwnedClub owned = getService<InventoryServiceApi>().getUserInventoryClub(user, offer->clubId);
        inventoryItem->setProgressionItem(owned && owned->config ? owned->config : club);
        inventoryItem->setInventoryData(owned);
        subTitleLabel->setText(translate("store", owned ? "label.buy-upgrade" : "label.buy-unlock"));
        priceLabel->setCosts({offer->costs.front()});
        // The store takes a club away once the player has the cards for all its levels.
        const int remaining =
            onSale ? offer->purchaseLimit - user.store->dailyClubsPurchased.valueOr(offer->cardType) : 0;
        // With a limit of 10 and 4 bought, 6 remain. An offer that is gone counts as 0, which also
        // disables the button below, and a negative count is written as 0.
        cardLimitLabel->node().setActive(owned != nullptr);
        cardLimitLabel->setText(
            translate("store", "label.card-limit", {{"quantity", std::to_string(std::max(remaining, 0))}}));
        upgradeButton->setInteractable(remaining > 0);
    }

    void buy() {
        const CurrencyPrice cost = offer->costs.front();
        lockedWhile("PURCHASE_LOCK", getService<StoreServiceApi>().purchaseItem(*offer, cost.currency, cost.price))
            .then(this,
                  [this](const PurchaseItemCommand::Result&) {
                      // The card has to receive the new inventory data before its progress field
                      // is animated. The rows are redrawn separately, since refresh leaves them
                      // alone.
                      refresh();
                      for (auto& row : rows) row->refreshUI(ClubInfoRow::Show::AtOnce);
                      inventoryItem->animateProgressField();
                      UISounds::playSfx("Golf_UI_purchaseUpgrade");
                  })
            .catchError(this, [this](const Failure& failure) {
                // Trying again is pointless once the offer has ended, so its button goes away.
                // After other failures it stays.
                if (isNoLongerSold(failure)) upgradeButton->node().setActive(false);
                showTransactionError(failure);
            });
    }

    std::shared_ptr<DailyClubStoreItemDefn> offer;
    std::shared_ptr<ClubProgressionItem> club;
    Ref<Label> titleLabel, subTitleLabel, cardLimitLabel;
    Ref<PriceLabel> priceLabel;
    Ref<InventoryItemController> inventoryItem;
    Ref<Button> upgradeButton, compareButton;
    std::vector<Ref<ClubInfoRow>> rows;
};
const ComponentClass<ClubUpgradeModalController> clubUpgradeModalClass("ClubUpgradeModalController");

}

}
