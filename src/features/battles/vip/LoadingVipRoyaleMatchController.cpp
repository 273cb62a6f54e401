/*
 * Chooses a battle to watch, counts down to its start and then loads the replay mode for it.
 * Schedule events fill scheduledBattles: the first one lets the load finish, after which afterLoad
 * selects a battle, and later ones refresh that selection. Changes of battle or of watched player
 * pass through updateUI, which ends in updateTimer. Periodic pings call updateTimer too, and
 * startLocking makes sure that the way into the match is taken once.
 */
#include "features/battles/vip/LoadingVipRoyaleMatchController.h"

#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/battles/BattleScreens.h"
#include "features/battles/home/BattleFacts.h"
#include "features/replay/WatchModes.h"
#include "features/social/UserInfoManager.h"
#include "net/PeriodicPing.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"
#include "ui/widgets/GolfUIUtil.h"

namespace Game {

static const ComponentClass<LoadingVipRoyaleMatchController> loadingVipMatchClass("LoadingVipRoyaleMatchController");

void LoadingVipRoyaleMatchController::describe(Fields<LoadingVipRoyaleMatchController>& f) {
    using S = LoadingVipRoyaleMatchController;
    f.inherit<MenuScreen>();
    f("eventName", &S::eventName), f("vipName", &S::vipName), f("timerField", &S::timerField);
    f("settingsButton", &S::settingsButton), f("ballImage", &S::ballImage);
    f("profilePicController", &S::profilePicController);
    f.method("onSettings", &S::onSettings);
}

void LoadingVipRoyaleMatchController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                                const ViewData& restoreState) {
    if (const auto* given = data.as<LoadingVipRoyaleMatchLoadData>()) loadData = *given;
    // Must exist before the subscription below. handleSchedule takes a present promise as the sign
    // that the screen is still loading; without it the first schedule would count as a later one,
    // and the load would wait for another.
    getBattleInfoPromise.emplace("the schedule of battles");
    addLoadDependency(*getBattleInfoPromise);
    hear<BattleScheduleUpdatedEvent>(this, [this](const BattleScheduleUpdatedEvent& event) { handleSchedule(event); });
    MenuScreen::beginLoad(loadPromise, data, restoreState);
}

void LoadingVipRoyaleMatchController::afterLoad() {
    MenuScreen::afterLoad();
    selectBattle();
    // Heard after the load, so that no ping can lead into the match while this screen is still
    // loading.
    hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) { updateTimer(); });
}

// --- which battle

// A battle begins earlier when somebody enters it. That player may then be watched as well.
void LoadingVipRoyaleMatchController::handleSchedule(const BattleScheduleUpdatedEvent& event) {
    scheduledBattles = event.scheduledBattles ? *event.scheduledBattles : BattleScheduleUpdatedEvent::Schedule();
    // Battles without a config are dropped here, because the code below dereferences config
    // without a check.
    std::erase_if(scheduledBattles, [](auto& battle) { return !battle->config; });
    // The exchange empties the optional, so this branch is taken once. Selecting is left to
    // afterLoad.
    if (const auto first = std::exchange(getBattleInfoPromise, std::nullopt)) return first->resolve();
    if (!selectedVipBattle) return selectBattle();
    // Looks in the whole schedule, not in the filtered one, so a battle that is no longer pending
    // still brings its new start time. If it has left the schedule, the last known version stays.
    const auto newer = std::ranges::find(scheduledBattles, selectedVipBattle->id, &BattleInfo::id);
    if (newer != scheduledBattles.end()) showBattle(*newer);
}

BattleScheduleUpdatedEvent::Schedule LoadingVipRoyaleMatchController::getScheduledVipBattles() const {
    const std::string me = getService<UserServiceApi>().getUserId().value_or("");
    BattleScheduleUpdatedEvent::Schedule battles;
    for (const BattleInfoPointer& battle : scheduledBattles) {
        const BattleConfig& config = *battle->config;
        // The player must be listed as a spectator, and there must be somebody to watch.
        const bool isOffered = !config.featuredUserIds.empty() && std::ranges::count(config.spectatorUserIds, me);
        // An openly joinable battle passes without the check for featured players, so later code
        // must cope with an empty list of them.
        if (config.isOpenJoinable() || (isOffered && config.isPending())) battles.push_back(battle);
    }
    // Stable, so battles with the same start time keep the order of the schedule.
    std::ranges::stable_sort(battles, {}, [](auto& battle) { return battle->config->startTime; });
    return battles;
}

void LoadingVipRoyaleMatchController::selectBattle() {
    const auto battles = getScheduledVipBattles();
    // With no battles begin() equals end(), so both branches lead to nullptr below. A requested
    // battle that is not found also gives none, rather than the next one.
    const auto wanted = loadData.selectedBattleId.empty()
                            ? battles.begin()
                            : std::ranges::find(battles, loadData.selectedBattleId, &BattleInfo::id);
    showBattle(wanted == battles.end() ? nullptr : *wanted);
}

void LoadingVipRoyaleMatchController::showBattle(const BattleInfoPointer& battle) {
    selectedVipBattle = battle;
    const auto users = getValidVipUsers();
    // Keeps the player's choice while it is still valid. With "b" selected, the users {"b", "c"}
    // leave it alone, while {"a", "c"} change it to "a".
    if (!std::ranges::count(users, selectedVipUserId)) selectedVipUserId = users.empty() ? "" : users.front();
    updateUI();
}

// --- who is watched

std::vector<std::string> LoadingVipRoyaleMatchController::getValidVipUsers() const {
    return selectedVipBattle ? selectedVipBattle->config->featuredUserIds : std::vector<std::string>();
}

void LoadingVipRoyaleMatchController::setSelectedVipUserById(const std::string& userId) {
    // An id that does not belong to this battle changes nothing.
    if (!std::ranges::count(getValidVipUsers(), userId)) return;
    selectedVipUserId = userId;
    updateUI();
}

void LoadingVipRoyaleMatchController::onSettings() {
    static constexpr Window<> settings{"Blueprints/Modals/BattleRoyale/BattleVIPSettingsModal"};
    openWindow(settings);
}

void LoadingVipRoyaleMatchController::updateUI() {
    constexpr const char *ball = "basic", *frame = "battleFeatured.1";
    eventName->setText(selectedVipBattle ? localizedText(selectedVipBattle->config->getName())
                                         : translate("battle", "vip.no-event"));
    // With one player or none there is nothing to choose.
    settingsButton->setActive(getValidVipUsers().size() > 1);
    GolfUIUtil::loadBallImageSetDefaultOnFail(ball, ballImage.get());
    if (selectedVipUserId.empty()) {
        vipName->setText(translate("battle", "vip.no-user"));
        profilePicController->reset();
    } else if (auto* players = UserInfoManager::instance()) {
        players->getSocialUserInfoData(selectedVipUserId)
            .then(this,
                  [this, id = selectedVipUserId](const SocialUserInfo& player) {
                      // The answer may arrive after another player was chosen. The id captured
                      // with the request tells the two apart, so a late answer cannot overwrite
                      // the newer name and picture.
                      if (id != selectedVipUserId) return;
                      vipName->setText(player.name);
                      profilePicController->setUserAndImageOverrideFrameAndIcon(player, frame).ifPossible();
                  })
            .ifPossible();
    }
    // A new start time or player takes effect at once, without waiting for a ping; this may
    // already lead into the match.
    updateTimer();
}

// --- when

void LoadingVipRoyaleMatchController::updateTimer() {
    if (startLocking) return;
    timerField->node().setActive(selectedVipBattle != nullptr);
    if (!selectedVipBattle) return;
    const BattleConfig& battle = *selectedVipBattle->config;
    // The exact start time still counts as waiting. Without a player to watch, the screen stays
    // here even after the start.
    if (battle.startTime >= TimeUtil::gameTimeNow() || selectedVipUserId.empty())
        return timerField->setText(BattleFacts::untilStart(battle));
    // Set before the mode is loaded and not cleared in this class, so later pings and updates
    // return at the top.
    startLocking = true;
    timerField->setText(translate("battle", "vip.starting"));
    FlowManager::instance()->loadGameMode(replayBattleGameMode, WatchedBattle{selectedVipBattle->id, selectedVipUserId},
                                          battleStageLoadingScreen);
}

}
