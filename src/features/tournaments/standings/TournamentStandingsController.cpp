/*
 * Decides which table of a tournament is shown and when it is fetched. Each load starts from an
 * empty state, looks up the player's entries and enters the state for final or active standings,
 * which picks a stage and asks for its table. Tables are kept by stage, so the filter can go back
 * to one without a new request. Afterwards pings and changes of the player's data repeat the
 * lookup, but fetch again only when the state or the stages have moved on. The page waits for the
 * first table only for a limited time.
 */
#include "features/tournaments/standings/TournamentStandingsController.h"

#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/tournaments/TournamentModeEvents.h"
#include "features/tournaments/standings/PlayersDivision.h"
#include "net/PeriodicPing.h"
#include "ui/theme/UISounds.h"

// Which table is shown, and when.
namespace Game {

static const ComponentClass<TournamentStandingsController> tournamentStandingsClass("TournamentStandingsController");

static constexpr Seconds patience{3};  // then the page comes without the table, which follows when it can

void TournamentStandingsController::describe(Fields<TournamentStandingsController>& f) {
    using View = TournamentStandingsController;
    f.inherit<UIView>();
    f("bestRankItem", &View::bestRankItem), f("scrollRect", &View::scrollRect), f("scrollGroup", &View::scrollGroup);
    f("scrollToUserInList", &View::scrollToUserInList), f("filterDropdown", &View::filterDropdown);
    f("sortFilterRow", &View::sortFilterRow), f("noStandings", &View::noStandings);
}

void TournamentStandingsController::created() {
    UIView::created();
    filterDropdown->onValueChanged.subscribe(this, [this](int option) { onFilterDropdownValueChanged(option); });
    scrollToUserInList->onScrollToUserInListStarted.subscribe(this,
                                                              [] { UISounds::playSfx("Golf_UI_StandingsScroll"); });
}

// The view may be loaded again for another hole. Then everything starts anew.
void TournamentStandingsController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                              const ViewData& restoreState) {
    const auto* given = data.as<TournamentStandingsLoadData>();
    // The later steps read the config without checking it, so a load without one is refused here.
    if (!given || !given->tournamentConfig) throw NonFatalException("No tournament whose standings could be shown");
    loadData = *given;
    tournamentService = &getService<TournamentServiceApi>();
    if (loadData.userId.empty()) loadData.userId = getService<UserServiceApi>().getUserId().value_or("");
    getLeaderboardLoadPromise.emplace("the first table");
    addLoadDependency(*getLeaderboardLoadPromise);
    // Without this, loading again in the same state would count as no change, and enterState would
    // not fetch a table.
    state = ListState::NONE;
    allLeaderboards.clear();
    isPositioned = hasToldEnd = false;
    previousScore = nullptr;
    scrollGroup->setAlpha(0);
    // The timer holds its own copy of the promise, because endLoad empties the member and a new
    // load replaces it.
    callLater(this, patience, [this, table = *getLeaderboardLoadPromise] {
        noStandings->setActive(allLeaderboards.empty());
        table.resolveIfPending();
    }).onRealTime();
    // This has to come after the timer is set. Forced standings, or a player without an entry, end
    // the load within this call and empty the promise that the timer copies.
    updateTournamentLeaderboardState();
    UIView::beginLoad(loadPromise, data, restoreState);
}

void TournamentStandingsController::afterLoad() {
    UIView::afterLoad();
    const auto shown = allLeaderboards.find(stageViewing);
    // The event carries the table and the entry if the table has come in time, and is sent without
    // them otherwise.
    if (loadData.isHoleComplete && EventBusRef::instance())
        eventBus().Publish(shown == allLeaderboards.end()
                               ? TournamentHoleCompleteContinueEvent()
                               : TournamentHoleCompleteContinueEvent(
                                     *shown->second, tournamentService->getUserTournamentEntry(loadData.tournamentId)));
    // If the time ran out before an answer came, the promise is still held here, so the view goes
    // on listening.
    if (allLeaderboards.empty() && !getLeaderboardLoadPromise) return;  // there is none to follow
    hear<PeriodicPingEvent>(this, [this](const auto&) { updateTournamentLeaderboardState(); });
    if (config().isMultiStage())
        hear<TournamentUserDataUpdatedEvent>(this, [this](const auto&) { updateTournamentLeaderboardState(); });
}

// May be called many times. The first call takes the promise out, and it may already have been
// resolved by the timer.
void TournamentStandingsController::endLoad() {
    noStandings->setActive(allLeaderboards.empty());
    if (const auto waiting = std::exchange(getLeaderboardLoadPromise, std::nullopt)) waiting->resolveIfPending();
}

// --- whose table

void TournamentStandingsController::updateTournamentLeaderboardState() {
    if (loadData.forced) {
        activeTournamentEntry = loadData.forced->entry;
        return enterState(ListState::ACTIVE_STANDINGS);
    }
    activeTournamentEntry = tournamentService->getActiveUserTournamentEntry(loadData.tournamentId);
    completedTournamentEntry = tournamentService->getCompletedUserTournamentEntry(loadData.tournamentId);
    // A completed entry wins if there is an active one too.
    if (completedTournamentEntry) return enterState(ListState::FINAL_STANDINGS);
    if (activeTournamentEntry) return enterState(ListState::ACTIVE_STANDINGS);
    // Without an entry the page must not wait. The state goes back to NONE, so an entry that
    // appears later counts as a change.
    state = ListState::NONE;
    endLoad();
}

void TournamentStandingsController::enterState(ListState newState) {
    // In the same state only progress of the stages matters. A change, such as from active to
    // final, drops the tables and starts over.
    if (std::exchange(state, newState) == newState) return followStages();
    stepsSeen = stepsOfStages();
    divisionConfig = playersDivision(
        loadData.tournamentConfig,
        loadData.forced ? loadData.forced->entry : tournamentService->getUserTournamentEntry(loadData.tournamentId));
    allLeaderboards.clear();
    sortFilterRow->setActive(config().isMultiStage());
    stageViewing = 0;
    if (config().isMultiStage()) {
        // The stage asked for comes first. Otherwise it is the overall table after the end, and
        // the active stage before it.
        stageViewing =
            loadData.defaultStageViewing.value_or(config().hasEnded() ? allStages : currentActiveStageIndex());
        // This may move stageViewing back and limits the rounds on offer, so it has to run before
        // the filter is set up.
        checkStageProcessed();
        setupFilter();
    }
    getLeaderboard(stageViewing);
}

// --- which stage

// Until the cut is drawn, nobody plays in the next stage.
void TournamentStandingsController::checkStageProcessed() {
    waitingForStageProcess = false;
    // With stage 1 active and stage 0 not yet processed, a view of stage 1 moves back to stage 0.
    // A view of another stage stays where it is.
    const int before = currentActiveStageIndex() - 1;
    const auto entry = tournamentService->getUserTournamentEntry(loadData.tournamentId);
    const auto* stage = entry ? entry->stages.get(before) : nullptr;
    if (before < 0 || !stage || stage->processed) return;
    waitingForStageProcess = true;
    if (stageViewing == currentActiveStageIndex()) --stageViewing;
}

void TournamentStandingsController::setupFilter() {
    std::vector<std::string> options{translate("crestalCup", "leaders-title-overall")};
    // The flag adds 0 or 1. With stage 1 active, rounds 1 and 2 are offered, but only round 1
    // while waiting.
    for (int i = 1; i <= currentActiveStageIndex() + !waitingForStageProcess; ++i)
        options.push_back(translate("tournaments", "round-label", {{"index", std::to_string(i)}}));
    // Option 0 is the overall table, so stage 0 is option 1.
    filterDropdown->setOptions(options, stageViewing + 1);
}

void TournamentStandingsController::onFilterDropdownValueChanged(int option) {
    // Undoes the shift made in setupFilter. The first option gives -1, which has to be the value
    // of allStages.
    stageViewing = option - 1;
    updateStageViewing();
}

// A sum that changes when a stage starts and when one is closed. With stage 0 active and open it
// is 0, after its closing 1, and once stage 1 is active 2.
int TournamentStandingsController::stepsOfStages() const {
    const auto entry = tournamentService->getUserTournamentEntry(loadData.tournamentId);
    const auto isClosed = [](const auto& each) { return each.second.processed; };
    return currentActiveStageIndex() + (entry ? int(std::ranges::count_if(entry->stages, isClosed)) : 0);
}

// Tables of before may be out of date. The one in sight stays until the new one has come.
void TournamentStandingsController::followStages() {
    const int steps = stepsOfStages();
    // Most pings are meant to end here, without a request.
    if (std::exchange(stepsSeen, steps) == steps) return;
    const bool wasWaiting = waitingForStageProcess;
    checkStageProcessed();
    // The player was to see the active stage but was held at the one before. Once the cut is
    // drawn, the view moves on to it. An unset default matches no stage.
    if (wasWaiting && !waitingForStageProcess && loadData.defaultStageViewing == currentActiveStageIndex())
        stageViewing = currentActiveStageIndex();
    setupFilter();
    std::erase_if(allLeaderboards, [this](const auto& each) { return each.first != stageViewing; });
    isPositioned = false;
    getLeaderboard(stageViewing);
}

void TournamentStandingsController::updateStageViewing() {
    isPositioned = false;
    // A table already received is shown at once, without asking for a newer one.
    if (allLeaderboards.contains(stageViewing))
        updateLeaderboardRows();
    else
        getLeaderboard(stageViewing);
}

// Always asks the server for a new table. An answer for a stage that is no longer shown is kept for later.
void TournamentStandingsController::getLeaderboard(int stageFetching) {
    // The table is stored and its rows are filled before endLoad, which looks at the stored tables
    // and lets the page appear. A null answer leaves the tables as they are.
    auto received = [this, stageFetching](const std::shared_ptr<const TournamentLeaderboard>& leaderboard) {
        if (!leaderboard) return endLoad();
        allLeaderboards[stageFetching] = leaderboard;
        if (stageFetching == stageViewing) updateLeaderboardRows();
        endLoad();
    };
    // The same forced table answers for whichever stage is asked, and it does so before this call
    // returns.
    if (loadData.forced) return received(std::make_shared<const TournamentLeaderboard>(loadData.forced->leaderboard));
    const auto entry = tournamentService->getUserTournamentEntry(loadData.tournamentId);
    const std::optional<int> stage = stageFetching == allStages ? std::nullopt : std::optional(stageFetching);
    // The cached tables are found by the id of the instance, which only an entry has.
    if (entry) tournamentService->invalidateLeaderboardCaches(entry->tournamentInstanceId, stage);
    // A failed request ends the load as a missing table does, so the page still appears.
    tournamentService->getTournamentLeaderboard(loadData.tournamentId, stage)
        .then(this, received)
        .catchError(this, [this](const Failure&) { endLoad(); });
}

}
