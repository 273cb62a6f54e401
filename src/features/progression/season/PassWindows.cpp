/*
 * Sells the season pass and single ranks, and shows a short note after the pass is bought. Both
 * purchases take the same path: spend comes first, and once it has succeeded, a request goes to
 * the server while input is locked. The pass window closes when the purchase succeeds, the rank
 * window as soon as its request has ended, whatever the outcome. Both take their data on loading,
 * and on each periodic ping they check whether the season is over, which ends the sale.
 */
#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/progression/MissionsRewardImage.h"
#include "features/progression/RewardSeasonServiceApi.h"
#include "features/progression/RewardSeasonUserData.h"
#include "features/progression/SeasonPassWindow.h"
#include "features/progression/season/SeasonRewardsList.h"
#include "features/store/PriceLabel.h"
#include "features/store/Purchase.h"
#include "features/store/RewardServiceApi.h"
#include "features/store/Spending.h"
#include "features/store/StoreServiceApi.h"
#include "models/User.h"
#include "net/PeriodicPing.h"
#include "play/ui/GolfTextUtil.h"
#include "ui/theme/UISounds.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"
#include "ui/views/UIScreen.h"
#include "ui/views/ViewExample.h"
#include "ui/views/Window.h"

namespace Game {

namespace {

constexpr Window<> passIsBought{"Blueprints/Screens/Missions/MissionsPurchasePassConfirmation",
                                LayerType::Notification};

// Sells the pass of the present season, alone or with some ranks, and says what it is worth apart from its rewards.
class MissionsPurchasePassController final : public UIScreen {
public:
    using LoadData = SeasonPassLoadData;

    void onPurchase() { buy(pass); }
    void onBundlePurchase() { buy(bundle); }

    void onInformationalPressed() {
        UIManager::instance()->openGenericPopup(translate("rewardSeason", "purchase.info-title"),
                                                translate("rewardSeason", "purchase.info-body"));
    }

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        // Without data the type stays Both.
        if (const auto* what = data.as<LoadData>()) type = what->type;
        // The window holds its own share of the config, so name, prices and end of the season stay
        // the same here even if a new season replaces the player's entry.
        if (const auto& entry = player().rewardSeason->activeEntry) season = entry->config;
        hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) { updateTimer(); });
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }

    void afterLoad() override {
        UIScreen::afterLoad();
        const auto& service = getService<RewardSeasonServiceApi>();
        // A factor of 1 or less is no advantage, so its row is hidden. Whole factors are written
        // without decimals and others with one: 2 gives "2" and 1.5 gives "1.5".
        const auto showPerk = [](Node& row, Label& label, const char* key, float times) {
            row.setActive(times > 1);
            const std::string text = GolfTextUtil::getDecimalText(times, times == std::floor(times) ? 0 : 1);
            label.setText(translate("rewardSeason", key, {{"itemMult", text}}), Marks::Read);
        };
        showPerk(*pinPerkRow, *pinPerk, "purchase.perk-pinBag", service.getPinPerkMult());
        showPerk(*bagPerkRow, *bagPerk, "purchase.perk-openBag", service.getOpenBagPerkMult());
        // Without a season, pass and bundle stay null, and both parts of the window are hidden.
        if (season) {
            title->setText(localizedText(season->metadata.name));
            backgroundImage->setImageUrl(season->metadata.headerImageUrl).ifPossible();
            // The logo is switched on only when its picture has arrived.
            logoImage->replaceBy(season->metadata.logoImageUrl)
                .then(this, [this] { logoImage->node().setActive(true); })
                .ifPossible();
            const auto& store = getService<StoreServiceApi>();
            // Each type rules out the other offer: PassWithRanks drops the pass alone, Pass drops
            // the bundle, and Both drops neither. The bundle also requires that the player is
            // eligible, so even Both may end with the pass alone.
            if (type != LoadData::Offers::PassWithRanks) pass = store.getItemDefn(season->passPriceStoreItemId);
            if (type != LoadData::Offers::Pass && service.isEligibleForBundlePurchase())
                bundle = store.getItemDefn(season->passPriceBonusStoreItemId);
        }
        // The order matters. showOffers switches on the part of each offer found, and updateTimer
        // switches them off if the season is over. The other way round, an ended season would
        // still be on sale until the next ping.
        showOffers();
        updateTimer();
    }

    static void describe(Fields<MissionsPurchasePassController>& f) {
        using C = MissionsPurchasePassController;
        f.inherit<UIScreen>();
        f("backgroundImage", &C::backgroundImage), f("logoImage", &C::logoImage);
        f("title", &C::title), f("timerLabel", &C::timerLabel);
        f("pinPerk", &C::pinPerk), f("bagPerk", &C::bagPerk);
        f("pinPerkRow", &C::pinPerkRow), f("bagPerkRow", &C::bagPerkRow);
        f("passPart", &C::passPart), f("passPrice", &C::passPrice);
        f("bundlePart", &C::bundlePart), f("bundlePrice", &C::bundlePrice),
            f("bundleDescription", &C::bundleDescription);
        f.method("onPurchase", &C::onPurchase), f.method("onBundlePurchase", &C::onBundlePurchase);
        f.method("onInformationalPressed", &C::onInformationalPressed);
    }

private:
    void showOffers() {
        passPart->setActive(pass != nullptr);
        bundlePart->setActive(bundle != nullptr);
        if (pass) passPrice->setCosts(pass->costs);
        if (bundle) {
            // The number of ranks in the bundle comes from its reward, not from the store item. If
            // the reward is not found, the text says 0.
            const auto reward = getService<RewardServiceApi>().rewardItemFromRewardId(bundle->rewardId);
            bundlePrice->setCosts(bundle->costs);
            bundleDescription->setText(
                translate("rewardSeason", "bundle-description",
                          {{"rank", std::to_string(reward ? reward->rewardSeasonStageUnlocks : 0)}}));
        }
    }

    void updateTimer() {
        // No season is treated like one with no time left: the label says "ended" and both offers
        // disappear. This method only hides offers, so once gone they do not return while the
        // window is open.
        const Duration left = season ? season->expirationTime() - TimeUtil::now() : Duration();
        if (left > Duration())
            return timerLabel->setText(
                translate("missions", "label.timer", {{"timeLeft", TimeUtilFormatter::timeRemainingFormat(left)}}));
        timerLabel->setText(translate("missions", "label.ended"));
        passPart->setActive(false);
        bundlePart->setActive(false);
    }

    void buy(const StoreItem& item) {
        // An offer that was not loaded, or one without a price, cannot be bought, and the tap has
        // no effect.
        if (!item || item->costs.empty()) return;
        // The first cost is the one that is paid, and the same price goes to spend and to the
        // store.
        const CurrencyPrice price = item->costs[0];
        spend(this, price, {.on = item->storeItemId, .type = "season_pass", .where = "seasons"})
            .then(this,
                  [this, item, price] {
                      // A purchase that fails is reported by the inner catchError and leaves the
                      // window open for another try. What goes wrong in spend itself reaches
                      // orTold instead.
                      return lockedWhile("PURCHASE_LOCK",
                                         getService<StoreServiceApi>().purchaseItem(*item, price.currency, price.price))
                          .then(this,
                                [this](const PurchaseItemCommand::Result&) {
                                    // The window closes first, then the note appears. If the note
                                    // cannot be loaded this is ignored, since the pass is bought
                                    // by then.
                                    dismiss();
                                    loadWindow(passIsBought).ifPossible();
                                })
                          .catchError(this, [](const Failure& failure) { showTransactionError(failure); });
                  })
            .orTold();
    }

    LoadData::Offers type = LoadData::Offers::Both;
    std::shared_ptr<const RewardSeasonConfig> season;  // none between two seasons
    // Null means that the offer is not made: showOffers hides its part and buy ignores it.
    StoreItem pass, bundle;
    Ref<WebImage> backgroundImage, logoImage;
    Ref<Label> title, timerLabel, pinPerk, bagPerk, bundleDescription;
    Ref<Node> pinPerkRow, bagPerkRow, passPart, bundlePart;
    Ref<PriceLabel> passPrice, bundlePrice;
};
const ComponentClass<MissionsPurchasePassController> passWindowClass("MissionsPurchasePassController");

// A short message that the player now has the pass.
class MissionsPurchasePassConfirmationController final : public UIScreen {
public:
    static constexpr Seconds secondsUntilDismiss = 1.3s;

    void didShow() override {
        UIScreen::didShow();
        UISounds::playSfx("sfx_UI_CrsPass_activated");
        // The time runs from the moment the note is shown, so slow loading does not shorten it.
        callLater(this, secondsUntilDismiss, [this] { dismiss(); }).onRealTime();
    }

    static void describe(Fields<MissionsPurchasePassConfirmationController>& f) { f.inherit<UIScreen>(); }
};
const ComponentClass<MissionsPurchasePassConfirmationController> passConfirmationClass(
    "MissionsPurchasePassConfirmationController");

// Sells one rank of the season and shows the free and the paid reward that belong to it. What it
// shows comes from the PassRankLoadData given at opening and is not refreshed while the window is
// open.
class MissionsPurchasePassRankController final : public UIScreen {
public:
    using LoadData = PassRankLoadData;

    // By now the server may have unlocked the rank, or the season may be over. Then the answer brings the new state,
    // and nothing is paid.
    void onPurchaseRank() {
        // The button is switched off only by a ping, so the season can end between two pings while
        // it still reacts. The check at the tap covers that gap, and updateTimer then switches the
        // button off.
        if (hasSeasonExpired()) return updateTimer();
        spend(this, rank.currencyPrice, {.on = rank.seasonId, .type = "rank_upgrade", .where = "seasons"})
            .then(this,
                  [this] {
                      // finally belongs to the request, not to spend. The window closes whether
                      // the request succeeds or fails, but it stays open if spend does not get
                      // that far.
                      return lockedWhile("PURCHASE_STAGE_UNLOCK_LOCK",
                                         getService<RewardSeasonServiceApi>().purchaseStageUnlock(
                                             rank.seasonId, rank.stage, rank.currencyPrice))
                          .finally(this, [this] { dismiss(); });
                  })
            .orTold();
    }

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        if (const auto* what = data.as<LoadData>()) rank = *what;
        hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) { updateTimer(); });
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }

    void afterLoad() override {
        UIScreen::afterLoad();
        title->setText(translate("missions", "next-rank", {{"rank", rankText(rank.stage)}}));
        // Both pictures are told whether the player has the pass, and only the paid one is marked
        // as premium. Without the pass a lock is shown as well, since buying the rank does not
        // include the pass.
        freeReward->setSeasonRewardData(rank.free, {.hasPremiumPass = rank.hasPremiumPass});
        paidReward->setSeasonRewardData(rank.paid, {.hasPremiumPass = rank.hasPremiumPass, .isPremium = true});
        premiumLock->setActive(!rank.hasPremiumPass);
        price->setCosts({rank.currencyPrice});
        updateTimer();
    }

    static void describe(Fields<MissionsPurchasePassRankController>& f) {
        using C = MissionsPurchasePassRankController;
        f.inherit<UIScreen>();
        f("title", &C::title), f("freeReward", &C::freeReward), f("paidReward", &C::paidReward);
        f("premiumLock", &C::premiumLock), f("price", &C::price), f("purchaseButton", &C::purchaseButton);
        f.method("onPurchaseRank", &C::onPurchaseRank);
    }

private:
    // The end itself already counts as expired: at exactly expireTime nothing can be bought any
    // more.
    bool hasSeasonExpired() const { return rank.expireTime <= TimeUtil::now(); }
    void updateTimer() {
        // The button is only ever switched off here. expireTime does not change while the window
        // is open, so it need not be switched on again.
        if (hasSeasonExpired()) purchaseButton->setInteractable(false);
    }

    // A copy of the data given at opening, from which price, season and stage are sent with the
    // purchase.
    LoadData rank;
    Ref<Label> title;
    Ref<MissionsRewardImage> freeReward, paidReward;
    Ref<Node> premiumLock;
    Ref<PriceLabel> price;
    Ref<Button> purchaseButton;
};
const ComponentClass<MissionsPurchasePassRankController> passRankClass("MissionsPurchasePassRankController");

// The end is reckoned from the present, three days ahead. With a fixed date the example would one
// day open as expired, with its button switched off.
const ViewExample rankExample(missionsPurchasePassRankModal, [] {
    const auto& rewards = getService<RewardServiceApi>();
    return ViewData(PassRankLoadData{.free = rewards.rewardItemFromRewardId("tickets_h2h"),
                                     .paid = rewards.rewardItemFromRewardId("gems_large"),
                                     .stage = 12,
                                     .currencyPrice = {25, CurrencyType::Premium},
                                     .expireTime = TimeUtil::now() + std::chrono::days(3)});
});

}

}
