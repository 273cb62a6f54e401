#include "features/battles/results/BattleStandingsScreenController.h"

#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/battles/BattleScreens.h"
#include "net/PeriodicPing.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<BattleStandingsScreenController> battleStandingsScreenClass(
    "BattleStandingsScreenController");

void BattleStandingsScreenController::describe(Fields<BattleStandingsScreenController>& f) {
    using S = BattleStandingsScreenController;
    f.inherit<UIScreen>();
    f("tabs", &S::tabs), f("tabTitles", &S::tabTitles), f("subTitle", &S::subTitle), f("clubsTab", &S::clubsTab);
    f("playersPage", &S::playersPage), f("clubsPage", &S::clubsPage), f("players", &S::players);
    f("clubs", &S::clubs);
    f.method("onBack", &S::onBack), f.method("handleTabSelected", &S::handleTabSelected);
    f.method("handleTabHubSelected", &S::handleTabHubSelected);
}

void BattleStandingsScreenController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                                const ViewData& restoreState) {
    auto& service = getService<BattleServiceApi>();
    const auto* id = data.as<std::string>();
    const auto match = id ? service.getBattleMatchId(*id) : std::nullopt;
    if (!match) throw NonFatalException("Invalid battle id or battle cancelled");
    battleId = *id, matchId = *match;
    userId = getService<UserServiceApi>().getUserId().value_or("");
    getLeaderboardLoadPromise.emplace("the rounds of a battle");
    addLoadDependency(*getLeaderboardLoadPromise);
    clubsTab->setActive(false);
    service.getBattleInfo(battleId)
        .then(this,
              [this](const BattleInfoPointer& battle) {
                  clubsTab->setActive(battle->config->guildBonusEnabled);
                  maxStages = int(battle->config->stages.size());
                  refreshLBData = true;
              })
        .ifPossible();
    service.addBattleMatchEventsSubscriber(
        matchId, this, [this](const std::vector<MatchEventPointer>& events) { handleMatchEvents(events); });
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void BattleStandingsScreenController::afterLoad() {
    UIScreen::afterLoad();
    for (const auto& [stage, table] : stageLeaderboards)
        if (table.find(userId)) selectedStageIndex = stage;
    if (selectedStageIndex == noStage)
        selectedStageIndex = std::max({0, currentLiveStageIndex, highestStageIndexCompleted});
    setupTabs();
    tabs->select(selectedStageIndex);
    handleTabHubSelected(0);
    hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) {
        if (std::exchange(refreshLBData, false)) {
            updateTabs();
            updateEntries();
        }
        updateSubTitleTextUI();
    });
}

void BattleStandingsScreenController::beginUnload(const ViewPromise& unloadPromise) {
    if (!matchId.empty()) getService<BattleServiceApi>().removeBattleMatchEventsSubscriber(matchId, this);
    UIScreen::beginUnload(unloadPromise);
}

// --- what the match tells

void BattleStandingsScreenController::handleMatchEvents(const std::vector<MatchEventPointer>& events) {
    for (const MatchEventPointer& event : events) take(*event);
}

void BattleStandingsScreenController::take(const MatchEvent& event) {
    constexpr int top = 10;
    if (const auto* started = dynamic_cast<const BattleMatchStartedEvent*>(&event)) {
        const auto& tables = started->completedStageLeaderboards;
        for (int i = 0; i < int(tables.size()); ++i) stageLeaderboards[i] = tables[std::size_t(i)];
        highestStageIndexCompleted = int(tables.size()) - 1;
        currentLiveStageIndex = noStage;
        if (const auto waiting = std::exchange(getLeaderboardLoadPromise, std::nullopt)) waiting->resolve();
    } else if (dynamic_cast<const BattleMatchCompleteEvent*>(&event)) {
        const auto last = stageLeaderboards.find(highestStageIndexCompleted);
        const auto* own = last == stageLeaderboards.end() ? nullptr : last->second.find(userId);
        userFinishedInTop10 = own && own->rank && *own->rank <= top;
    } else if (const auto* stage = dynamic_cast<const BattleStageStartedEvent*>(&event)) {
        if (!stage->leaderboard.rows.empty()) stageLeaderboards[stage->stageIndex] = stage->leaderboard;
    } else if (const auto* input = dynamic_cast<const BattleStageInputStartedEvent*>(&event)) {
        inputEndTime = input->inputEndTime;
        currentLiveStageIndex = input->stageIndex;
    } else if (const auto* results = dynamic_cast<const BattleStageResultsEvent*>(&event)) {
        stageLeaderboards[results->stageIndex] = results->stageLeaderboard;
        currentLiveStageIndex = noStage;
        highestStageIndexCompleted = results->stageIndex;
    } else if (const auto* running = dynamic_cast<const BattleStageLeaderboardUpdatedEvent*>(&event)) {
        stageLeaderboards[running->stageIndex] = running->leaderboard;
    } else {
        return;
    }
    refreshLBData = true;
}

// --- what is shown

void BattleStandingsScreenController::setupTabs() {
    for (int i = 0; i < int(tabTitles.size()); ++i)
        tabTitles[std::size_t(i)]->setText(translate("battle", "tab-round", {{"number", std::to_string(i + 1)}}));
    updateTabs();
}

// A round that has yet to come cannot be looked at.
void BattleStandingsScreenController::updateTabs() {
    const auto& all = tabs->toggles();
    for (int i = 0; i < int(all.size()); ++i) {
        all[std::size_t(i)]->node().setActive(i < maxStages);
        all[std::size_t(i)]->setInteractable(i <= highestStageIndexCompleted || i == currentLiveStageIndex);
    }
    updateSubTitleTextUI();
}

void BattleStandingsScreenController::updateSubTitleTextUI() {
    if (selectedStageIndex <= highestStageIndexCompleted)
        return subTitle->setText(translate("battle", "standings-final"));
    if (selectedStageIndex != currentLiveStageIndex) return subTitle->setText(translate("battle", "standings-soon"));
    const Duration left = inputEndTime ? *inputEndTime - TimeUtil::gameTimeNow() : Duration(0);
    if (left <= Duration(0)) return subTitle->setText(translate("battle", "standings-calculating"));
    subTitle->setText(
        translate("battle", "standings-live", {{"time", TimeUtilFormatter::timeRemainingFormatMMS(left)}}));
}

void BattleStandingsScreenController::updateEntries() {
    playersPage->setActive(!showsClubs);
    clubsPage->setActive(showsClubs);
    if (showsClubs) return clubs->show(battleId, selectedStageIndex);
    const auto table = stageLeaderboards.find(selectedStageIndex);
    if (table == stageLeaderboards.end()) return players->clear();
    players->show(table->second, {.index = selectedStageIndex,
                                  .isLast = selectedStageIndex + 1 == maxStages,
                                  .isComplete = selectedStageIndex <= highestStageIndexCompleted});
}

void BattleStandingsScreenController::handleTabSelected(int index) {
    selectedStageIndex = index;
    updateSubTitleTextUI();
    updateEntries();
}

void BattleStandingsScreenController::handleTabHubSelected(int index) {
    showsClubs = index == 1;
    updateEntries();
}

// --- the way on

void BattleStandingsScreenController::onBack() {
    if (std::exchange(isLeaving, true)) return;
    if (!userFinishedInTop10) return showBattleHome();
    FlowManager::instance()->showRateUsModalIfAllowed().ifPossible().then(this, [this] { showBattleHome(); });
}

Promise<> BattleStandingsScreenController::onBackButton() {
    if (!UIManager::instance()->getUILayer(LayerType::Popups)->getCurrentView()) onBack();
    return Promise<>::resolved();
}

void BattleStandingsScreenController::showBattleHome() {
    goToBattles().catchError(this, [this](const Failure& failure) {
        isLeaving = false;
        tellFailure(failure);
    });
}

Promise<> goToBattles() {
    auto* flow = FlowManager::instance();
    return flow->loadFrontEndScreen(battleHomeScreen, battleStageLoadingScreen)
        .then(flow, [] {  // the last one is the screen that is open now
            UIManager::instance()
                ->getUILayer(LayerType::Screen)
                ->setHistory({mainMenuScreen, modeSelectScreen, battleHomeScreen});
        });
}

}
