/*
 * Shows one reward that is earned by watching an advertising film, and takes the player from the
 * button to the opened bag. setupItem stores the reward and its turn, fires the matching event and
 * draws the item. onWatchBtn then goes through consent, a check of the film, the film itself and
 * the claim. The flag isWatching stays set along that path and keeps the button off until the
 * claim has ended or something has failed.
 */
#include "features/store/rewards/FreeRewardItem.h"

#include "account/LoginManager.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/ads/AdvertisingServiceApi.h"
#include "features/store/RewardUtil.h"
#include "features/store/StoreUIUtil.h"
#include "ui/localization/LocManager.h"
#include "ui/views/UIManager.h"

namespace Game {

namespace {

const ComponentClass<FreeRewardItem> freeRewardItemClass("FreeRewardItem");

// A reward without metadata and one whose metadata names no type both count as special.
BagType bagTypeOf(const RewardItem& reward) {
    return reward.metadata ? reward.metadata->bagType.value_or(BagType::special) : BagType::special;
}
// Empty for the built-in picture.
std::string bagImageOf(const RewardItem& reward) {
    return reward.metadata && reward.metadata->bagImage ? reward.metadata->bagImage->image : "";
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

void FreeRewardItem::setupItem(Turn wanted, const std::optional<RewardItem>& item,
                               const GlobalGameData::PlacementData* place, bool isReady) {
    reward = item.value_or(RewardItem());
    placement = place ? place->placement : "";
    isFilmReady = isReady;
    // Without a placement, or when the advertising service does not validate, any wanted turn
    // becomes Later, even Watched.
    turn = place && getService<AdvertisingServiceApi>().validate() ? wanted : Turn::Later;
    switch (turn) {
        case Turn::Later: onLocked(); break;
        case Turn::Next: onWatch(); break;
        case Turn::Watched: onWatched(); break;
    }
    updateButton();
    showReward();
}

// isFilmReady plays no part here: the button stays active without a film, and a press then
// explains why nothing starts.
void FreeRewardItem::updateButton() { watchButton->setInteractable(turn == Turn::Next && !isWatching); }

void FreeRewardItem::showReward() {
    const ShownRewards parts = RewardUtil::GetReward(reward);
    // With nothing to show, the texts are reset and the icon is left alone.
    if (parts.empty()) {
        rewardQty->setText(""), rewardLabel->setText("");
        return rewardName->setText("N/A");
    }
    const IReward& first = *parts.front();
    std::int64_t count = 1;
    std::string label;
    // Two things, or a single bag, are drawn as one bag with a count of 1. A single other reward
    // gives its own picture, count and name.
    if (reward.getNumberOfRewards() > 1 || dynamic_cast<const RewardUtil::BagReward*>(&first)) {
        label = showBag();  // several things come in a bag
    } else {
        count = showRewardPicture(*icon, first);
        label = StoreUIUtil::getRewardName(&first);
    }
    const std::string ownWord = "item." + reward.id;  // the host may have one for this screen
    label = textOr("freeRewards", ownWord, label);
    // The title is looked up under the bare id of the reward, the label under "item." and the id.
    // If there is no such title, the general one is built around the label.
    const std::string name =
        textOr("freeRewards", reward.id, translate("freeRewards", "default-reward-title", {{"name", label}}));
    rewardQty->setText(StoreUIUtil::timesText(count));
    rewardLabel->setText(label);
    rewardName->setText(name);
    // A label that only repeats the title is hidden.
    rewardLabel->node().setActive(label != name);
}

std::string FreeRewardItem::showBag() {
    const BagType type = bagTypeOf(reward);
    const std::string image = bagImageOf(reward);
    // The built-in picture comes first, so that something is shown if the reward's own picture
    // cannot be had.
    icon->setResourceImageDefaultOnFail(StoreUIUtil::bagPicture(type));
    if (!image.empty()) icon->replaceBy(image).ifPossible();
    const std::string ownWord = "bagType." + std::string(enumText(type));
    return textOr("freeRewards", ownWord, BagTypeUtil::getBagTypeDisplayName(type));
}

// --- the film

Promise<bool> FreeRewardItem::isAdReady() const {
    // A placement that is not supported counts as not ready, and the advertising service is not
    // asked.
    if (!getService<WatchAndEarnServiceApi>().isPlacementSupported(placement)) return Promise<bool>::resolved(false);
    return getService<AdvertisingServiceApi>().isRewardAdReady(placement);
}

// The window that asks for the player's consent does not release the lock of the login.
static void releaseLogin() { World::current().part<InputLocks>().remove(LoginManager::loginLockKey); }

void FreeRewardItem::onWatchBtn() {
    if (!isFilmReady) return showPopup(translate("freeRewards", "ad-section.not-ready"));
    // Ignores a press out of turn and a second press while the first is still being worked on.
    if (turn != Turn::Next || isWatching) return;
    setWatching(true);
    LoginManager::showTargetedAdsModalIfNeeded(player())
        .then(this,
              [this] {
                  releaseLogin();  // otherwise the lock's sign would turn above the film
                  // Asked again, because isFilmReady dates from setupItem and may be out of date
                  // by now.
                  return isAdReady();
              })
        .then(this,
              [this](bool isReady) {
                  auto& films = getService<AdvertisingServiceApi>();
                  // The throw leads to the catchError below, which frees the button and shows the
                  // same message as a film that was never ready.
                  if (!isReady || !films.validate()) throw NonFatalException("AdSystemIsntReady");
                  // Taken just before the film starts and passed on through end to the claim,
                  // which sends it to the server.
                  const Instant started = TimeUtil::now();
                  return films.showRewardAd(placement).then(
                      this, [this, started](const AdResult& film) { end(film, started); });
              })
        .catchError(this,
                    [this](const Failure&) {
                        setWatching(false);
                        showPopup(translate("freeRewards", "ad-section.not-ready"));
                    })
        .finally(this, releaseLogin);
}

void FreeRewardItem::setWatching(bool isNow) {
    isWatching = isNow;
    updateButton();
}

void FreeRewardItem::end(const AdResult& film, Instant started) {
    using enum AdResult::ResultCode;
    // Only a film seen to the end leads to the claim, and the button stays off meanwhile. Every
    // other result frees it and shows a message, which names the result code unless the reward is
    // to follow later.
    if (film.resultCode == USER_SEEN) return claim(started);
    setWatching(false);
    showPopup(film.resultCode == REWARD_FOLLOWS ? translate("freeRewards", "ad-section.reward-follows")
                                                : translate("freeRewards", "ad-section.watch-fail") + " (" +
                                                      std::string(enumText(film.resultCode)) + ")");
}

void FreeRewardItem::claim(Instant started) {
    const auto ask = [this, started] {
        return getService<WatchAndEarnServiceApi>()
            .claimWatchAndEarnReward(placement, started)
            .then([](const RewardedItem& item) { return BagOpening::Rewards{item}; });
    };
    opening
        .open("CLAIM_WATCH_AND_EARN",
              {.mysteryBagType = bagTypeOf(reward),
               .locationOpened = "free-rewards-menu",
               .rewardSource = "watch-ad",
               .bagImageUrl = bagImageOf(reward)},
              ask)
        .catchError(this,
                    [](const Failure& failure) {
                        reportFailure(failure);  // the film was watched: the server still owes the reward
                        // Returning a value lets the chain go on, so the last step frees the
                        // button after a failed claim as well.
                        return false;
                    })
        .then(this, [this] { setWatching(false); });
}

}
