/*
 * Runs the screen of free rewards, above all its row of film rewards, and the button with a badge
 * that leads there. Loading subscribes to new film data, to the periodic ping and to the
 * advertising service, and waits for the first film data. Each update asks whether a film is
 * ready, and the answer redraws the whole row from the player's current track. The ping only
 * renews the countdown.
 */
#include "features/store/rewards/FreeRewardsScreenController.h"

#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "features/ads/AdvertisingServiceApi.h"
#include "features/ads/WatchAndEarnUserData.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/progression/GolfFTUEManager.h"
#include "features/store/MysteryBoxUserData.h"
#include "features/store/PromoCodeServiceApi.h"
#include "features/store/RewardServiceApi.h"
#include "models/GameDataServiceApi.h"
#include "models/User.h"
#include "net/PeriodicPing.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<FreeRewardsScreenController> freeRewardsScreenClass("FreeRewardsScreenController");

void FreeRewardsScreenController::describe(Fields<FreeRewardsScreenController>& f) {
    using M = FreeRewardsScreenController;
    f.inherit<UIScreen>();
    f("rewardItems", &M::rewardItems), f("watchAndEarn", &M::watchAndEarn), f("nextAdIn", &M::nextAdIn);
    f.method("OnEnterPromoCodeClicked", &M::OnEnterPromoCodeClicked);
}

void FreeRewardsScreenController::OnEnterPromoCodeClicked() { openWindow(promoCodeScreen); }

void FreeRewardsScreenController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                            const ViewData& restoreState) {
    // The row needs both services. Without either one nothing is subscribed and the load has no
    // film data to wait for.
    const bool hasFilms = serviceIfAny<AdvertisingServiceApi>() && serviceIfAny<WatchAndEarnServiceApi>();
    watchAndEarn->setActive(hasFilms);
    if (hasFilms) {
        Promise<> firstUpdate("films and their rewards");
        addLoadDependency(firstUpdate);
        // The event can come again while the screen is open. The first one settles the promise,
        // and later ones only redraw, which is why it is resolved only if pending. It does not
        // wait for the answer about the film that the redraw asks for.
        hear<WatchAndEarnDataUpdatedEvent>(this, [this, firstUpdate](const WatchAndEarnDataUpdatedEvent&) {
            updateProgressiveRewardUI();
            firstUpdate.resolveIfPending();
        });
        hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) { updateResetTimerUI(); });
        getService<AdvertisingServiceApi>().registerCallback(this, [this] { updateProgressiveRewardUI(); });
        // Fills the label at once, which would otherwise keep its old text until the first ping.
        updateResetTimerUI();
    }
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void FreeRewardsScreenController::updateResetTimerUI() {
    const auto* track = player().watchAndEarnUserData->currentTrack();
    // Without a current track there is no end to count down to, so a placeholder stands in for the
    // time.
    nextAdIn->setText(track ? TimeUtilFormatter::timeRemainingFormat(track->endTime() - TimeUtil::now()) : "---");
}

void FreeRewardsScreenController::updateProgressiveRewardUI() {
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    const auto* placement = gameData ? gameData->getProgressiveRewardsPlacement() : nullptr;
    // Without a placement no film can be asked for, but the rewards are still drawn, as not ready.
    if (!placement) return showTrack(false);
    getService<AdvertisingServiceApi>()
        .isRewardAdReady(placement->placement)
        .catchError(this, [](const Failure&) { return false; })
        .then(this, [this](bool isReady) { showTrack(isReady); });
}

// With next at 2, rewards 0 and 1 are watched, 2 is next and 3 onwards are later.
static FreeRewardItem::Turn turnOf(int index, int next) {
    if (index == next) return FreeRewardItem::Turn::Next;
    return index < next ? FreeRewardItem::Turn::Watched : FreeRewardItem::Turn::Later;
}

// The first place shows its reward in full. The other rewards fill the places from the back, so places that stay empty
// come right after the first one.
void FreeRewardsScreenController::showTrack(bool isWatchToEarnReady) {
    // The data is read afresh here, since it may have changed while the advertising service was
    // asked.
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    const auto* state = player().watchAndEarnUserData->currentTrack();
    const auto* track = state && gameData ? gameData->progressiveRewardTracks.get(state->id) : nullptr;
    std::vector<std::string> rewards;
    // Blank ids are dropped before the places are given out, so they leave no gap in the row.
    if (track)
        std::ranges::copy_if(track->rewardIds, std::back_inserter(rewards), [](auto& id) { return !id.empty(); });
    // Rewards beyond the number of places are not shown.
    const int places = int(rewardItems.size()), shown = std::min(int(rewards.size()), places);
    for (int place = 0; place < places; ++place) {
        // With 5 places and 3 rewards, places 1 to 4 get -1, 0, 1 and 2. Places 1 and 2 are
        // hidden, and 3 and 4 show rewards 1 and 2.
        const int index = place == 0 ? 0 : place - (places - shown);
        FreeRewardItem& item = *rewardItems[std::size_t(place)];
        // Index 0 belongs to the first place alone. Any other place that arrives at 0 would show
        // that reward twice, so it is hidden as well.
        item.node().setActive(shown > 0 && (place == 0 || index > 0));
        if (!item.node().isActive()) continue;
        // An active place means that there is at least one reward, which takes both a state and
        // game data. Neither pointer can be null here.
        item.setupItem(turnOf(index, state->nextToClaimIndex),
                       getService<RewardServiceApi>().rewardItemFromRewardId(rewards[std::size_t(index)]),
                       gameData->getProgressiveRewardsPlacement(), isWatchToEarnReady);
    }
}

namespace {

// Leads to the free rewards, and says how many of them can be taken now.
class FreeRewardsButtonController final : public Component {
public:
    void onFreeRewardsButton() {
        if (passesSchool(QSchoolUnlock::FreeRewards)) openWindow(freeRewardsScreen);
    }
    void created() override {
        hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) { updateFreeRewardData(); });
        updateFreeRewardData();
    }
    static void describe(Fields<FreeRewardsButtonController>& f) {
        f("badge", &FreeRewardsButtonController::badge);
        f.method("onFreeRewardsButton", &FreeRewardsButtonController::onFreeRewardsButton);
    }

private:
    // After the first lessons there may also be a film to watch.
    static bool isFilmWaiting() {
        const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
        const auto* films = player().watchAndEarnUserData->currentTrack();
        const auto* track = gameData && films ? gameData->progressiveRewardTracks.get(films->id) : nullptr;
        // With 5 reward ids, an index of 4 still counts as a waiting film and 5 does not.
        return track && films->nextToClaimIndex < int(track->rewardIds.size()) && GolfFTUEManager::knowsAll();
    }
    void updateFreeRewardData() {
        // This must come before the lines that read the player and ask the user service.
        if (!serviceIfAny<UserServiceApi>()) return;  // in a preview
        const auto& freeBag = player().mysteryBoxUserData->bronzeBag;
        const bool isBagReady = freeBag && freeBag->canBeOpened();
        const bool isChestFull = player().numberOfPinsEarned >= getService<UserServiceApi>().getPinsRequired();
        const int count = isBagReady + isChestFull + isFilmWaiting();
        // A count alone does not show the badge. The feature must also be unlocked, or the badge
        // would point to a screen that a press cannot open.
        badge->setActive(count > 0 && isUnlockedBySchool(QSchoolUnlock::FreeRewards));
        if (auto* label = badge->findBelow<Label>(Inactive::Include)) label->setText(std::to_string(count));
    }
    Ref<Node> badge;
};
const ComponentClass<FreeRewardsButtonController> freeRewardsButtonClass("FreeRewardsButtonController");

}

}
