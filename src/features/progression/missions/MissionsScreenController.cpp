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
#include "features/store/RewardIds.h"
#include "features/store/Spending.h"
#include "features/store/StoreUIUtil.h"
#include "features/store/TransactionError.h"
#include "models/User.h"
#include "net/PeriodicPing.h"
#include "ui/modals/NotificationController.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/LockedWhile.h"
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

int rewardsToClaim(const AchievementUserData* missions) {
    int count = 0;
    if (missions)
        for (auto& [id, group] : missions->activeAchievements)
            count += int(std::ranges::count_if(group.items, &UserAchievement::Item::hasRewardsToClaim));
    return count;
}

void tellClubPoints(int points) {
    constexpr float shownFor = 2;  // seconds
    UIManager::instance()
        ->showNotification(std::make_shared<NotificationLoadData>(
            std::nullopt, translate("missions", "club-points", {{"points", std::to_string(points)}}), 0, shownFor))
        .ifPossible();
}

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
    const auto* place = restoreState.as<LoadData>();
    if (!place) place = data.as<LoadData>();
    pages->tabs->select(place && place->loadTabIndex == seasonTab ? seasonTab : missionsTab);
    AnalyticsUtils::post("enter-menu", {{"MENU", "MISSIONS"}, {"WHAT", "MISSIONS"}});
    const Promise<> known("the season");
    addLoadDependency(known);
    callLater(this, longestWait, [known] { known.resolveIfPending(); }).onRealTime();
    hear<UserAchievementDataUpdatedEvent>(this, [this](const UserAchievementDataUpdatedEvent& event) {
        showCount(*rewardsGrowlContainer, *rewardsGrowlText, rewardsToClaim(event.achievement.get()));
    });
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
    pages->tabs->onSelected.subscribe(this, [this](int tab) { handleTab(tab); });
    updateUI();
}

void MissionsScreenController::didShow() {
    MenuScreen::didShow();
    if (!isPreviousRewardSeasonSelected && doesUserHaveUnclaimedSeasonRewards()) askForPreviousSeason();
}

void MissionsScreenController::askForPreviousSeason() {
    auto modal = std::make_shared<GenericModalData>(translate("rewardSeason", "previous.claim-title"),
                                                    translate("rewardSeason", "previous.claim-body"), true);
    modal->addButton("yes", translate("common", "yes"), ActionType::ACCEPT);
    modal->addButton("no", translate("common", "no"), ActionType::REJECT);
    UIManager::instance()->openGenericPopup(std::move(modal)).then(this, [this](const std::optional<std::string>& id) {
        if (id == "yes") setPreviousRewardSeasonSelected(true);
    });
}

void MissionsScreenController::handleTab(int tab) {
    if (tab != seasonTab) setPreviousRewardSeasonSelected(false);
    AnalyticsUtils::post("enter-menu", {{"MENU", "MISSIONS"}, {"WHAT", tab == seasonTab ? "REWARDS" : "MISSIONS"}});
}

// --- the season that is shown

const RewardSeasonUserData::Entry* MissionsScreenController::getPreviousEntry() const {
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
    return rewardSeasonUserData && rewardSeasonUserData->activeEntry ? &*rewardSeasonUserData->activeEntry : nullptr;
}

void MissionsScreenController::setPreviousRewardSeasonSelected(bool isSelected) {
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
    const auto* entry = shownEntry();
    const auto* config = entry ? entry->config.get() : nullptr;
    const auto& service = getService<RewardSeasonServiceApi>();
    seasonLabel->setText(config ? localizedText(config->metadata.name) : translate("missions", "label.season"));
    crestalPassButton->setActive(config && !isPreviousRewardSeasonSelected && !entry->boughtSeasonPass);
    loadHeaderImage(config ? config->metadata.headerImageUrl : service.getPreSeasonHeaderImageUrl());
    loadHeaderLogo(config ? config->metadata.headerLogoImageUrl : "");
    updateTimer();
    const auto* running =
        rewardSeasonUserData && rewardSeasonUserData->activeEntry ? &*rewardSeasonUserData->activeEntry : nullptr;
    showCount(*growlContainer, *growlText, running ? running->rewardsToClaim() : 0);
    points->node().setActive(!isPreviousRewardSeasonSelected);
    if (isPreviousRewardSeasonSelected)
        seasonProgressBar->showEnded(*entry);
    else
        seasonProgressBar->updateSeasonProgress(rewardSeasonUserData.get());
    seasonProgressBar->onSeasonPointsUpdated(rewardSeasonUserData.get());
}

void MissionsScreenController::updateTimer() {
    const auto* entry = shownEntry();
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
    if (address.empty() || address == currentHeaderImage) return;
    headerBackgroundImage->setImageUrl(address)
        .then(this, [this, address] { currentHeaderImage = address; })
        .ifPossible();
}

// Without a picture of its own there is no logo.
void MissionsScreenController::loadHeaderLogo(const std::string& address) {
    if (!address.empty() && address == currentHeaderLogoImage) return;
    backgroundHeaderLogoImage->node().setActive(false);
    currentHeaderLogoImage = address;
    if (address.empty()) return;
    backgroundHeaderLogoImage->setImageUrl(address)
        .then(this, [this] { backgroundHeaderLogoImage->node().setActive(true); })
        .catchError(this, [this] { currentHeaderLogoImage.clear(); });
}

// --- ways from here

void MissionsScreenController::onInstructions() {
    openWindow(pages->tabs->selected() == seasonTab ? seasonsInstructionsModal : missionsInstructionsModal);
}
void MissionsScreenController::onVaultInstructions() { openWindow(vaultInstructionsModal); }

void MissionsScreenController::onCrestalPassPressed() {
    if (!rewardSeasonUserData || !rewardSeasonUserData->activeEntry) return showTransactionError();
    if (rewardSeasonUserData->activeEntry->boughtSeasonPass) {
        UIManager::instance()->openGenericPopup(translate("common", "alert"),
                                                translate("rewardSeason", "message.already-purchased-pass"));
        return;
    }
    openWindow(missionsPurchasePassModal, {});
}

// --- claiming

void MissionsScreenController::claim(const MissionsItemData& row, const std::vector<Vec2>& from) {
    OpenMysteryRewardsLoadData window{.mysteryBagType = BagType::special, .locationOpened = "missions"};
    if (row.isPinBagRow) {
        window.mysteryBagType = BagType::pin, window.storeItemType = "pinPack", window.rewardSource = "pin";
        AnalyticsUtils::post("award-bag", {{"SOURCE", "h2h"}, {"TYPE", "Pin"}});
        return claim("MISSIONS_REWARD_COLLECT_LOCK", window, {}, {},
                     [] { return getService<RewardServiceApi>().claimPinsEarned(); });
    }
    window.rewardSource = "mission";
    if (row.reward && row.reward->attributes && row.reward->attributes->bagType)
        window.mysteryBagType = *row.reward->attributes->bagType;
    const bool isWithPass = row.passReward && !row.passPrice;  // then a window shows all of it
    const auto bag = std::make_shared<BagReward>();
    window.bagReward = bag;
    claim("MISSIONS_REWARD_COLLECT_LOCK", window,
          row.reward && !isWithPass ? RewardUtil::GetReward(*row.reward) : ShownRewards(), from,
          [id = row.groupId, index = row.itemIndex, clubPoints = row.forceGuildPoints.value_or(0), bag] {
              return getService<AchievementServiceApi>().claimAchievementItemReward(id, index).then(
                  detached([clubPoints, bag](const AchievementReward& reward) {
                      *bag = reward.bagReward.value_or(BagReward());
                      BagOpening::Rewards won;
                      if (reward.rewardedBagItem) won.push_back(*reward.rewardedBagItem);
                      if (reward.rewardedItem && reward.rewardedItem->getNumberOfRewards())
                          won.push_back(*reward.rewardedItem);
                      if (!won.empty() && clubPoints > 0) tellClubPoints(clubPoints);
                      return won;
                  }));
          });
}

void MissionsScreenController::skip(const MissionsItemData& task) {
    if (!task.skipPrice) return;
    const CurrencyPrice price = *task.skipPrice;
    auto question = std::make_shared<GenericModalData>(
        translate("missions", "skip-title"), translate("missions", "skip-body", {{"task", task.description}}), true);
    question->marks = Marks::Read;
    question->addButton("skip", StoreUIUtil::getPriceText(price)).setFees({price});
    UIManager::instance()->openGenericPopup(question).then(
        this, [this, price, id = task.groupId, index = task.itemIndex](const std::optional<std::string>& answer) {
            if (answer != "skip") return;
            spend(this, price, {.on = id, .type = "mission_skip", .where = "missions"})
                .then(this,
                      [id, index] {
                          return lockedWhile("SKIP_MISSION_LOCK",
                                             getService<AchievementServiceApi>().skipAchievementItemReward(id, index));
                      })
                .orTold();
        });
}

void MissionsScreenController::claim(const SeasonRewardsItemData& row, bool isStandard, Vec2 from) {
    const auto& reward = isStandard ? row.standardRewardItem : row.premiumRewardItem;
    OpenMysteryRewardsLoadData window{
        .mysteryBagType = BagType::special, .locationOpened = "missions", .rewardSource = "mission"};
    if (reward && !reward->clubPackIds.empty()) window.mysteryBagType = getBagTypeFromRewardId(reward->clubPackIds[0]);
    if (reward && !reward->pinPackIds.empty()) window.storeItemType = "pinPack";
    if (reward && !reward->specialPins.empty()) window.storeItemType = "specialPinPack";
    claim("SEASON_REWARD_COLLECT_LOCK", window, reward ? RewardUtil::GetReward(*reward) : ShownRewards(), {from},
          [season = row.seasonId, stage = row.stageItem.stage, isStandard] {
              return getService<RewardSeasonServiceApi>()
                  .claimRewardSeasonItemReward(season, stage, isStandard)
                  .then([](const RewardedItem& item) {
                      return item.getNumberOfRewards() ? BagOpening::Rewards{item} : BagOpening::Rewards();
                  });
          });
}

namespace {
struct ReachedReward {
    int stage;
    bool isStandard;
};
using ReachedRewards = std::shared_ptr<const std::vector<ReachedReward>>;
}

// Claims one reward after the other. If one fails, the player sees what has been claimed so far, and the rest
// can be claimed later.
static Promise<BagOpening::Rewards> claimEach(const std::string& season, const ReachedRewards& all, std::size_t next,
                                              const BagOpening::Rewards& won) {
    using Won = Promise<BagOpening::Rewards>;
    if (next == all->size()) return Won::resolved(won);
    return getService<RewardSeasonServiceApi>()
        .claimRewardSeasonItemReward(season, (*all)[next].stage, (*all)[next].isStandard)
        .then(detached([=](const RewardedItem& item) {
            BagOpening::Rewards more = won;
            if (item.getNumberOfRewards()) more.push_back(item);
            return claimEach(season, all, next + 1, more);
        }))
        .catchError(detached(
            [won](const Failure& failure) { return won.empty() ? Won::rejected(failure) : Won::resolved(won); }));
}

void MissionsScreenController::claimAll(const RewardSeasonUserData::Entry& season) {
    const auto all = std::make_shared<std::vector<ReachedReward>>();
    for (const auto& stage : season.stages) {
        if (!stage.unlocked) continue;
        if (!stage.collectedStandardReward) all->push_back({stage.stage, true});
        if (season.boughtSeasonPass && !stage.collectedPremiumReward) all->push_back({stage.stage, false});
    }
    claim("SEASON_REWARD_COLLECT_LOCK",
          {.mysteryBagType = BagType::special, .locationOpened = "missions", .rewardSource = "mission"}, {}, {},
          [id = season.seasonId, all] { return claimEach(id, all, 0, {}); });
}

// If the head of the screen counts the first thing, everything flies there. Otherwise a window shows it.
void MissionsScreenController::claim(const std::string& lockKey, OpenMysteryRewardsLoadData window,
                                     std::vector<ShownReward> shown, std::vector<Vec2> from,
                                     const std::function<Promise<BagOpening::Rewards>()>& ask) {
    if (opening.isUnderWay()) return;
    opening
        .open(lockKey, std::move(window),
              [this, shown, from, ask] {
                  return ask().then(this, [this, shown, from](const BagOpening::Rewards& won) {
                      if (won.empty() || shown.empty() || !fly(shown[0].get(), from[0])) return won;
                      for (std::size_t i = 1; i < std::min(shown.size(), from.size()); ++i)
                          fly(shown[i].get(), from[i]);
                      return BagOpening::Rewards();
                  });
              })
        .then(this, [](bool) {})
        .catchError(tellFailure);
}

bool MissionsScreenController::fly(const IReward* reward, Vec2 from) {
    const auto* currency = dynamic_cast<const RewardUtil::CurrencyReward*>(reward);
    const Ref<Picture>* target = !currency                                                    ? nullptr
                                 : currency->currencyType == CurrencyType::Virtual            ? &coins
                                 : currency->currencyType == CurrencyType::Premium            ? &gems
                                 : currency->currencyType == CurrencyType::RewardSeasonPoints ? &points
                                                                                              : nullptr;
    if (!target) return false;
    const Picture& picture = **target;
    GolfUIUtil::playAnimationAndDismiss({}, picture.sprite(), flyingIcon, Vec3(from, 0),
                                        Vec3(Element::of(picture.node())->worldRect().center(), 0),
                                        target == &points ? pointsThatFly : coinsThatFly, 1, &node());
    return true;
}

}
