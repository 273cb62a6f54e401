/*
 * Declares the screens through which a player buys the season pass or a single rank, and the short
 * message that confirms the pass. What a screen needs comes in through its LoadData. For the rank
 * window that is PassRankLoadData, which SeasonRewardsViewController fills when the player asks
 * for the next rank.
 */
#pragma once
#include "features/progression/MissionsRewardImage.h"
#include "features/progression/RewardSeasonServiceApi.h"
#include "features/progression/RewardSeasonUserData.h"
#include "features/progression/SeasonPassWindow.h"
#include "features/store/PriceLabel.h"
#include "features/store/StoreServiceApi.h"
#include "ui/views/UIScreen.h"
#include "ui/views/Window.h"

namespace Game {

// Sells the pass of the present season, alone or with some ranks, and says what it is worth apart from its rewards.
class MissionsPurchasePassController final : public UIScreen {
public:
    using LoadData = SeasonPassLoadData;
    void onPurchase();
    void onBundlePurchase();
    void onInformationalPressed();

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<MissionsPurchasePassController>& f);

private:
    void showOffers();
    void updateTimer();
    void buy(const StoreItem& item);

    LoadData::Offers type = LoadData::Offers::Both;
    std::shared_ptr<const RewardSeasonConfig> season;  // none between two seasons
    StoreItem pass, bundle;
    Ref<WebImage> backgroundImage, logoImage;
    Ref<Label> title, timerLabel, pinPerk, bagPerk, bundleDescription;
    Ref<Node> pinPerkRow, bagPerkRow, passPart, bundlePart;
    Ref<PriceLabel> passPrice, bundlePrice;
};

// A short message that the player now has the pass.
class MissionsPurchasePassConfirmationController final : public UIScreen {
public:
    static constexpr Seconds secondsUntilDismiss = 1.3s;
    void didShow() override;
    static void describe(Fields<MissionsPurchasePassConfirmationController>& f) { f.inherit<UIScreen>(); }
};

// The next rank and its rewards.
struct PassRankLoadData {
    bool hasPremiumPass = false;
    // Each is empty when the reward service gives no item for the id in the rank's config.
    std::optional<RewardItem> free, paid;
    std::string seasonId;
    // Counted from 0, as the server does, so stage 4 is the rank that rankText shows to players as
    // 5.
    int stage = 0;
    // Worked out by rankUpPrice at the moment the window is opened, from the points that the
    // player had then.
    CurrencyPrice currencyPrice;
    // The end of the season that the rank belongs to, taken from that season's config.
    Instant expireTime{};
};
inline constexpr Window<PassRankLoadData> missionsPurchasePassRankModal{
    "Blueprints/Screens/Missions/MissionsPurchasePassRankModal"};

// Sells the one rank that its load data describes.
class MissionsPurchasePassRankController final : public UIScreen {
public:
    using LoadData = PassRankLoadData;
    void onPurchaseRank();

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<MissionsPurchasePassRankController>& f);

private:
    bool hasSeasonExpired() const;
    void updateTimer();
    // Held by value, so it does not point into the player's season data, which can be replaced
    // while the window is open.
    LoadData rank;
    Ref<Label> title;
    Ref<MissionsRewardImage> freeReward, paidReward;
    Ref<Node> premiumLock;
    Ref<PriceLabel> price;
    Ref<Button> purchaseButton;
};

}
