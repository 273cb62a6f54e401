/*
 * Runs the screen with the missions on one tab and the season's rewards on the other, under a head
 * that shows the season's name, picture, time left and counters. The season event replaces
 * rewardSeasonUserData and calls updateUI, which draws the head from shownEntry. The flag
 * isPreviousRewardSeasonSelected decides which season that is. It changes in
 * setPreviousRewardSeasonSelected alone, so that tab, head and reward track follow together.
 * Claims go through one BagOpening, which is asked first whether another claim is still under way.
 */
#include "features/progression/missions/MissionsScreenController.h"

#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/progression/SeasonPassWindow.h"
#include "features/progression/missions/MissionsList.h"
#include "features/progression/season/SeasonRewardsViewController.h"
#include "features/store/Purchase.h"
#include "features/store/Spending.h"
#include "features/store/StoreUIUtil.h"
#include "models/User.h"
#include "net/PeriodicPing.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"
#include "ui/views/ViewExample.h"
#include "ui/widgets/GolfUIUtil.h"

namespace Game {

namespace {

const ComponentClass<MissionsScreenController> missionsScreenClass("MissionsScreenController");
constexpr Window<> missionsInstructionsModal{"Blueprints/Screens/Missions/MissionsInstructionsModal"};
constexpr Window<> seasonsInstructionsModal{"Blueprints/Screens/Missions/SeasonsInstructionsModal"};
constexpr Window<> vaultInstructionsModal{"Blueprints/Screens/Missions/VaultInstructionsModal"};

const ViewExample missionsScreenExample(missionsScreen, [] {
    getService<QSchoolServiceApi>().skipQSchoolItem("first_season").ifPossible();  // which opens it
    return ViewData();
});

constexpr Seconds longestWait = 3s;  // for the first news of the season; after that the screen opens without it
constexpr int pointsThatFly = 3, coinsThatFly = 8;

// A count of zero hides the badge, so the text "0" is set but not seen.
void showCount(Node& badge, Label& label, int count) {
    badge.setActive(count > 0);
    label.setText(std::to_string(count));
}

}

void MissionsScreenController::describe(Fields<MissionsScreenController>& f) {
    using S = MissionsScreenController;
    f.inherit<MenuScreen>();
    f("pages", &S::pages), f("headerBackgroundImage", &S::headerBackgroundImage), f("seasonLabel", &S::seasonLabel);
    f("backgroundHeaderLogoImage", &S::backgroundHeaderLogoImage);
    f("timer", &S::timer), f("timerLabel", &S::timerLabel), f("crestalPassButton", &S::crestalPassButton);
    f("rewardsGrowlContainer", &S::rewardsGrowlContainer), f("rewardsGrowlText", &S::rewardsGrowlText);
    f("growlContainer", &S::growlContainer), f("growlText", &S::growlText);
    f("seasonProgressBar", &S::seasonProgressBar), f("coins", &S::coins), f("gems", &S::gems), f("points", &S::points);
    f("flyingIcon", &S::flyingIcon);
    f.method("onInstructions", &S::onInstructions), f.method("onVaultInstructions", &S::onVaultInstructions);
    f.method("onCrestalPassPressed", &S::onCrestalPassPressed);
}

// --- life

void MissionsScreenController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                         const ViewData& restoreState) {
    // The restored state goes before the data given at opening, so a player who comes back finds
    // the tab that saveState noted. An index other than seasonTab, or no data at all, leads to the
    // missions.
    const auto* place = restoreState.as<LoadData>();
    if (!place) place = data.as<LoadData>();
    pages->tabs->select(place && place->loadTabIndex == seasonTab ? seasonTab : missionsTab);
    AnalyticsUtils::post("enter-menu", {{"MENU", "MISSIONS"}, {"WHAT", "MISSIONS"}});
    // Loading waits for this promise. Either the first season event or the timer of three seconds
    // resolves it, and resolveIfPending lets the later of the two pass without effect.
    const Promise<> known("the season");
    addLoadDependency(known);
    callLater(this, longestWait, [known] { known.resolveIfPending(); }).onRealTime();
    // The two badges are easily confused: rewardsGrowl counts the tasks to claim, while growl, set
    // in updateUI, counts the rewards to claim in the running season.
    hear<UserAchievementDataUpdatedEvent>(this, [this](const UserAchievementDataUpdatedEvent& event) {
        showCount(*rewardsGrowlContainer, *rewardsGrowlText, event.achievement->tasksToClaim());
    });
    // The data is stored first, because updateUI reads it. The promise comes last, so that the
    // head already shows the season when this event ends the wait.
    hear<UserRewardSeasonDataUpdatedEvent>(this, [this, known](const UserRewardSeasonDataUpdatedEvent& event) {
        rewardSeasonUserData = event.rewardSeason;
        updateUI();
        known.resolveIfPending();
    });
    hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) { updateTimer(); });
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void MissionsScreenController::afterLoad() {
    MenuScreen::afterLoad();
    // beginLoad has chosen the first tab before this subscription, so that choice does not run
    // through handleTab and is not posted a second time.
    pages->tabs->onSelected.subscribe(this, [this](int tab) { handleTab(tab); });
    updateUI();
}

void MissionsScreenController::didShow() {
    MenuScreen::didShow();
    // If the wait ended without a season event, there is no previous entry yet and the question is
    // not asked. While rewards are left, it comes again the next time the screen is shown.
    if (!isPreviousRewardSeasonSelected && doesUserHaveUnclaimedSeasonRewards()) askForPreviousSeason();
}

void MissionsScreenController::askForPreviousSeason() {
    auto modal = std::make_shared<GenericModalData>(translate("rewardSeason", "previous.claim-title"),
                                                    translate("rewardSeason", "previous.claim-body"), true);
    modal->addButton("yes", translate("common", "yes"), ActionType::ACCEPT);
    modal->addButton("no", translate("common", "no"), ActionType::REJECT);
    // Only "yes" changes something. An empty optional compares unequal to any text, so a popup
    // that closes without an id counts as a no.
    UIManager::instance()->openGenericPopup(std::move(modal)).then(this, [this](const std::optional<std::string>& id) {
        if (id == "yes") setPreviousRewardSeasonSelected(true);
    });
}

void MissionsScreenController::handleTab(int tab) {
    // Leaving the season tab gives up the previous season. Arriving there must not touch the flag,
    // because setPreviousRewardSeasonSelected opens that page itself just after setting it.
    if (tab != seasonTab) setPreviousRewardSeasonSelected(false);
    AnalyticsUtils::post("enter-menu", {{"MENU", "MISSIONS"}, {"WHAT", tab == seasonTab ? "REWARDS" : "MISSIONS"}});
}

// --- the season that is shown

const RewardSeasonUserData::Entry* MissionsScreenController::getPreviousEntry() const {
    // The service names the previous season, and the player's entry for it is searched from the
    // back, so the latest wins if an id stands there twice. An entry without a config counts as
    // none, hence callers may read config from the result. The pointer leads into
    // rewardSeasonUserData: fetch it anew after a season event instead of keeping it.
    const auto config = getService<RewardSeasonServiceApi>().getPreviousRewardSeasonConfig();
    if (!config || !rewardSeasonUserData) return nullptr;
    const auto& ended = rewardSeasonUserData->completedEntries;
    const auto last =
        std::find_if(ended.rbegin(), ended.rend(), [&](auto& entry) { return entry.seasonId == config->id; });
    return last == ended.rend() || !last->config ? nullptr : &*last;
}
bool MissionsScreenController::doesUserHaveUnclaimedSeasonRewards() const {
    const auto* entry = getPreviousEntry();
    return entry && entry->rewardsToClaim() > 0;
}

const RewardSeasonUserData::Entry* MissionsScreenController::shownEntry() const {
    if (isPreviousRewardSeasonSelected) return getPreviousEntry();
    return activeEntry();
}
// This ignores the flag. The badge and the sale of the pass use it, since both concern the running
// season even while the previous one is shown.
const RewardSeasonUserData::Entry* MissionsScreenController::activeEntry() const {
    return rewardSeasonUserData && rewardSeasonUserData->activeEntry ? &*rewardSeasonUserData->activeEntry : nullptr;
}

void MissionsScreenController::setPreviousRewardSeasonSelected(bool isSelected) {
    // exchange stores the new value and returns the old one, so a call that changes nothing ends
    // here. This also bounds the mutual calls with updateUI. When the last old reward is claimed,
    // updateUI calls this with false, true is replaced, and the second updateUI no longer meets
    // its first condition and draws the present season.
    if (std::exchange(isPreviousRewardSeasonSelected, isSelected) == isSelected) return;
    if (isSelected && pages->tabs->selected() != seasonTab) pages->showPage(seasonTab);
    updateUI();
    if (auto* track = node().findBelow<SeasonRewardsViewController>()) track->determineRewardSeasonAndUpdate();
}

// --- what stands above the pages

void MissionsScreenController::updateUI() {
    // When everything of the last season has been claimed, the present season is shown again.
    if (isPreviousRewardSeasonSelected && !doesUserHaveUnclaimedSeasonRewards())
        return setPreviousRewardSeasonSelected(false);
    // There is no entry before the first season event and between two seasons. Then the head falls
    // back to a general label, the pre-season picture and no logo.
    const auto* entry = shownEntry();
    const auto* config = entry ? entry->config.get() : nullptr;
    const auto& service = getService<RewardSeasonServiceApi>();
    seasonLabel->setText(config ? localizedText(config->metadata.name) : translate("missions", "label.season"));
    // config is only set if entry is, so entry can be read at the end of this condition.
    crestalPassButton->setActive(config && !isPreviousRewardSeasonSelected && !entry->boughtSeasonPass);
    loadHeaderImage(config ? config->metadata.headerImageUrl : service.getPreSeasonHeaderImageUrl());
    loadHeaderLogo(config ? config->metadata.headerLogoImageUrl : "");
    updateTimer();
    const auto* running = activeEntry();
    showCount(*growlContainer, *growlText, running ? running->rewardsToClaim() : 0);
    points->node().setActive(!isPreviousRewardSeasonSelected);
    // With the flag set, the check at the top has already found an entry with rewards to claim, so
    // entry is not null here.
    if (isPreviousRewardSeasonSelected)
        seasonProgressBar->showEnded(*entry);
    else
        seasonProgressBar->updateSeasonProgress(rewardSeasonUserData.get());
    seasonProgressBar->onSeasonPointsUpdated(rewardSeasonUserData.get());
}

void MissionsScreenController::updateTimer() {
    const auto* entry = shownEntry();
    // The instant is taken once, so the comparison and the text agree and the time left in a text
    // is above zero. A running season with two days left shows those two days. If it has expired
    // or there is none, the start of the next season is counted down, provided it lies ahead. The
    // previous season goes straight to "ended".
    const Instant now = TimeUtil::gameTimeNow();
    const auto next = getService<RewardSeasonServiceApi>().getNextSeasonStartTime();
    const auto say = [&](const char* key, Instant until) {
        timerLabel->setText(
            translate("missions", key, {{"timeLeft", TimeUtilFormatter::timeRemainingFormat(until - now)}}));
    };
    if (!isPreviousRewardSeasonSelected && entry && entry->config && entry->config->expirationTime() > now)
        say("label.timer", entry->config->expirationTime());
    else if (!isPreviousRewardSeasonSelected && next && *next > now)
        say("label.starts", *next);
    else
        timerLabel->setText(translate("missions", "label.ended"));
}

// If the picture cannot be loaded, the last one stays.
void MissionsScreenController::loadHeaderImage(const std::string& address) {
    // The address is noted only after the picture has arrived. A failed load therefore leaves the
    // old address, and the next updateUI tries again.
    if (address.empty() || address == currentHeaderImage) return;
    headerBackgroundImage->replaceBy(address)
        .then(this, [this, address] { currentHeaderImage = address; })
        .ifPossible();
}

// Without a picture of its own there is no logo.
void MissionsScreenController::loadHeaderLogo(const std::string& address) {
    // An empty address must get past this check, since it has to hide the logo of the season shown
    // before.
    if (!address.empty() && address == currentHeaderLogoImage) return;
    backgroundHeaderLogoImage->node().setActive(false);
    // Noted before the load begins, so that further calls of updateUI do not start the same load
    // again. A failure clears it, which lets the next call try once more.
    currentHeaderLogoImage = address;
    if (address.empty()) return;
    backgroundHeaderLogoImage->replaceBy(address)
        .then(this, [this] { backgroundHeaderLogoImage->node().setActive(true); })
        .catchError(this, [this] { currentHeaderLogoImage.clear(); });
}

// --- ways from here

void MissionsScreenController::onInstructions() {
    openWindow(pages->tabs->selected() == seasonTab ? seasonsInstructionsModal : missionsInstructionsModal);
}
void MissionsScreenController::onVaultInstructions() { openWindow(vaultInstructionsModal); }

void MissionsScreenController::onCrestalPassPressed() {
    const auto* running = activeEntry();
    if (!running) return showTransactionError();
    // The button is hidden for owners of the pass, but it is only redrawn by updateUI, so the
    // purchase is checked here again.
    if (running->boughtSeasonPass) {
        UIManager::instance()->openGenericPopup(translate("common", "alert"),
                                                translate("rewardSeason", "message.already-purchased-pass"));
        return;
    }
    openWindow(missionsPurchasePassModal, {});
}

// --- skipping and claiming

void MissionsScreenController::skip(const MissionsItemData& task) {
    if (!task.skipPrice) return;
    // One copy of the price serves the button, the payment and the request, so the player pays
    // what was confirmed even if the task changes meanwhile.
    const CurrencyPrice price = *task.skipPrice;
    auto question = std::make_shared<GenericModalData>(
        translate("missions", "skip-title"), translate("missions", "skip-body", {{"task", task.description}}), true);
    question->marks = Marks::Read;
    question->addButton("skip", StoreUIUtil::priceOnButton(price)).setFees({price});
    // The answer comes after this method has returned, when the task behind the reference may be
    // gone. The callback therefore carries its own id and index.
    UIManager::instance()->openGenericPopup(question).then(
        this, [this, price, id = task.groupId, index = task.itemIndex](const std::optional<std::string>& answer) {
            if (answer != "skip") return;
            // The request to skip is sent only after spend has succeeded, and input is locked
            // while it runs.
            spend(this, price, {.on = id, .type = "mission_skip", .where = "missions"})
                .then(this,
                      [id, index, price] {
                          return lockedWhile(
                              "SKIP_MISSION_LOCK",
                              getService<AchievementServiceApi>().skipAchievementItemReward(id, index, price));
                      })
                .orTold();
        });
}

Ref<Picture> MissionsScreenController::counterOf(const IReward& reward) const {
    // Anything but a currency, and a currency without a counter in the head, gives an empty Ref.
    // For claim this is the sign to use the window.
    const auto* currency = dynamic_cast<const RewardUtil::CurrencyReward*>(&reward);
    if (!currency) return {};
    switch (currency->currencyType) {
        case CurrencyType::Virtual: return coins;
        case CurrencyType::Premium: return gems;
        case CurrencyType::RewardSeasonPoints: return points;
        default: return {};
    }
}

void MissionsScreenController::fly(const Flight& flight) {
    // The kind of target sets the number of icons: three fly to the points, eight to the coins or
    // gems. The start was noted in claim, while the end is read now from where the counter stands.
    GolfUIUtil::playAnimationAndDismiss({}, flight.to->sprite(), flyingIcon, Vec3(flight.from, 0),
                                        Vec3(Element::of(flight.to->node())->worldRect().center(), 0),
                                        flight.to.get() == points.get() ? pointsThatFly : coinsThatFly, 1, &node());
}

void MissionsScreenController::claim(const MissionsClaim& wanted,
                                     const std::vector<const MissionsRewardImage*>& pictures) {
    // A second tap during a claim is dropped here, before it can ask the server again.
    if (opening.isUnderWay()) return;
    std::vector<Flight> flights;  // noted now, because the answer draws the rows anew
    // It is all or nothing. With pictures of coins and of a bag, the coins give a flight, the bag
    // has no counter, the list is cleared, and the window shows both rewards. Pictures without a
    // reward are passed over. Without pictures the list stays empty, which also means the window.
    for (const MissionsRewardImage* picture : pictures) {
        if (!picture->getRewardData()) continue;
        const Ref<Picture> counter = counterOf(*picture->getRewardData());
        if (!counter) {
            flights.clear();
            break;
        }
        flights.push_back({counter, picture->center()});
    }
    opening
        .open(wanted.lockKey, wanted.window,
              [this, flights, ask = wanted.ask] {
                  // Icons fly only after the server has answered. The empty result then leaves the
                  // window nothing to show. If the page is gone by that time, the rewards are
                  // handed on unchanged, so that the player still gets to see them.
                  return ask().then(detached([page = Ref(*this), flights](const BagOpening::Rewards& won) {
                      if (!page || won.empty() || flights.empty()) return won;
                      for (const Flight& flight : flights) page->fly(flight);
                      return BagOpening::Rewards();
                  }));
              })
        .then(this, [](bool) {})
        .catchError(tellFailure);
}

}
