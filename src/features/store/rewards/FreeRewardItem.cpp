#include "features/store/rewards/FreeRewardItem.h"

#include "account/LoginManager.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/ads/AdvertisingServiceApi.h"
#include "features/ads/WatchAndEarnServiceApi.h"
#include "features/store/RewardPicture.h"
#include "features/store/StoreUIUtil.h"
#include "ui/localization/LocManager.h"
#include "ui/views/UIManager.h"

namespace Game {

namespace {

const ComponentClass<FreeRewardItem> freeRewardItemClass("FreeRewardItem");

// This screen's own word for a thing, if it has one.
std::string ownText(const std::string& key, const std::string& otherwise) {
    const auto* texts = LocManager::instance();
    return texts && texts->hasTranslation("freeRewards", key) ? translate("freeRewards", key) : otherwise;
}

void showPopup(const std::string& message) {
    auto modal = std::make_shared<GenericModalData>(translate("common", "alert"), message, true);
    modal->forceEnableScrim = true;
    UIManager::instance()->openGenericPopup(std::move(modal));
}

}

void FreeRewardItem::describe(Fields<FreeRewardItem>& f) {
    using M = FreeRewardItem;
    f.event("onLocked", &M::onLocked), f.event("onWatch", &M::onWatch), f.event("onWatched", &M::onWatched);
    f("rewardName", &M::rewardName), f("rewardLabel", &M::rewardLabel), f("rewardQty", &M::rewardQty);
    f("watchButton", &M::watchButton), f("icon", &M::icon);
    f.method("onWatchBtn", &M::onWatchBtn);
}

void FreeRewardItem::setupItem(bool serviceReady, bool locked, bool isWatched, const std::optional<RewardItem>& item,
                               const GlobalGameData::PlacementData* data) {
    reward = item;
    placement = data ? data->placement : "";
    isServiceReady = serviceReady;
    isLocked = locked || !data || !getService<AdvertisingServiceApi>().validate();
    (isLocked ? onLocked : isWatched ? onWatched : onWatch)();
    watchButton->setInteractable(!isLocked && !isWatching);
    showReward();
}

void FreeRewardItem::showReward() {
    const auto parts = reward ? RewardUtil::GetReward(*reward) : ShownRewards();
    rewardQty->setText("");
    rewardLabel->setText("");
    if (parts.empty()) return rewardName->setText("N/A");
    const IReward* first = parts.front().get();
    auto count = [this](std::int64_t amount) { rewardQty->setText("x" + toText(amount, NumberFormat::Thousands)); };
    auto picture = [this](const std::string& path) { (void)icon->setResourceImageDefaultOnFail(path); };
    count(1);
    rewardLabel->setText(StoreUIUtil::getRewardName(first));
    const auto* bag = dynamic_cast<const RewardUtil::BagReward*>(first);
    if (bag || reward->getNumberOfRewards() > 1) {  // several things come in a bag
        const BagType type = reward->metadata ? reward->metadata->bagType.value_or(BagType::special) : BagType::special;
        const std::string name(enumText(type));
        const auto& image = reward->metadata ? reward->metadata->bagImage : std::nullopt;
        picture("Images/bags/mysteryBag_" + name);
        if (image && !image->image.empty()) icon->setImageUrl(image->image).ifPossible();
        rewardLabel->setText(ownText("bagType." + name, translate("bagType", name)));
    } else {
        count(showRewardPicture(*icon, *first));
        if (const auto* currency = dynamic_cast<const RewardUtil::CurrencyReward*>(first))
            rewardLabel->setText(StoreUIUtil::getNameByCurrencyType(currency->currencyType));
    }
    rewardLabel->setText(ownText("item." + reward->id, rewardLabel->text()));
    rewardName->setText(
        ownText(reward->id, translate("freeRewards", "default-reward-title", {{"name", rewardLabel->text()}})));
    rewardLabel->node().setActive(rewardLabel->text() != rewardName->text());
}

// --- the film

Promise<bool> FreeRewardItem::isAdReady(const std::string& place) const {
    if (!getService<WatchAndEarnServiceApi>().isPlacementSupported(place)) return Promise<bool>::resolved(false);
    return getService<AdvertisingServiceApi>().isRewardAdReady(place);
}

// The window that asks for the player's consent does not release the lock of the login.
static void releaseLogin() { World::current().part<InputLocks>().remove(LoginManager::loginLockKey); }

void FreeRewardItem::onWatchBtn() {
    if (!isServiceReady) return showPopup(translate("freeRewards", "ad-section.not-ready"));
    if (isLocked || isWatching) return;
    isWatching = true;
    watchButton->setInteractable(false);
    auto& films = getService<AdvertisingServiceApi>();
    LoginManager::showTargetedAdsModalIfNeeded(player())
        .then(this,
              [this] {
                  releaseLogin();  // otherwise the lock's sign would turn above the film
                  return isAdReady(placement);
              })
        .then(this,
              [this, &films](bool isReady) {
                  if (!isReady || !films.validate()) throw NonFatalException("AdSystemIsntReady");
                  const Instant started = TimeUtil::now();
                  return films.showRewardAd(placement).then(this, [this, started](const AdResult& result) {
                      if (result.resultCode == AdResult::ResultCode::USER_SEEN) return claim(started);
                      endWatching();
                      if (result.resultCode == AdResult::ResultCode::REWARD_FOLLOWS)
                          return showPopup(translate("freeRewards", "ad-section.reward-follows"));
                      showPopup(translate("freeRewards", "ad-section.watch-fail") + " (" +
                                std::string(enumText(result.resultCode)) + ")");
                  });
              })
        .catchError(this,
                    [this](const Failure&) {
                        endWatching();
                        showPopup(translate("freeRewards", "ad-section.not-ready"));
                    })
        .finally(this, releaseLogin);
}

void FreeRewardItem::endWatching() {
    isWatching = false;
    watchButton->setInteractable(!isLocked);
}

void FreeRewardItem::claim(Instant started) {
    OpenMysteryRewardsLoadData window{.mysteryBagType = BagType::special};
    if (reward && reward->metadata) {
        window.mysteryBagType = reward->metadata->bagType.value_or(BagType::special);
        if (reward->metadata->bagImage) window.bagImageUrl = reward->metadata->bagImage->image;
    }
    window.locationOpened = "free-rewards-menu", window.rewardSource = "watch-ad";
    opening
        .open("CLAIM_WATCH_AND_EARN", window,
              [this, started] {
                  return getService<WatchAndEarnServiceApi>()
                      .claimWatchAndEarnReward(placement, started)
                      .then([](const RewardedItem& item) { return BagOpening::Rewards{item}; });
              })
        .catchError(this,
                    [](const Failure& failure) {
                        reportFailure(failure);  // the film was watched: the server still owes the reward
                        return false;
                    })
        .then(this, [this] { endWatching(); });
}

}
