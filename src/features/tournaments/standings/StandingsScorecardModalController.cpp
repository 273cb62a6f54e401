#include "features/tournaments/standings/StandingsScorecardModalController.h"

#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/tournaments/standings/PlayersDivision.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UILayer.h"

namespace Game {

static const ComponentClass<StandingsScorecardModalController> standingsScorecardClass(
    "StandingsScorecardModalController");

void StandingsScorecardModalController::describe(Fields<StandingsScorecardModalController>& f) {
    using Window = StandingsScorecardModalController;
    f.inherit<UIScreen>();
    f("header", &Window::header), f("standingsFrameTitle", &Window::standingsFrameTitle);
    f("closeButton", &Window::closeButton), f("prizes", &Window::prizes);
    f("subViews", &Window::subViews), f("scorecardView", &Window::scorecardView);
    f("standingsView", &Window::standingsView);
}

void StandingsScorecardModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                                  const ViewData& restoreState) {
    if (const auto* given = data.as<StandingsScorecardLoadData>()) loadData = *given;
    addLoadDependency(findTournament().then(this, [this](const Config& config) { return showTournament(config); }));
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

Promise<StandingsScorecardModalController::Config> StandingsScorecardModalController::findTournament() {
    auto& service = getService<TournamentServiceApi>();
    const std::string& id = loadData.tournamentId;
    tournamentEntry = loadData.tournamentConfig     ? service.getUserTournamentEntry(id)
                      : loadData.tournamentComplete ? service.getCompletedUserTournamentEntry(id)
                                                    : service.getActiveUserTournamentEntry(id);
    if (loadData.tournamentConfig) return Promise<Config>::resolved(loadData.tournamentConfig);
    if (!tournamentEntry)
        return Promise<Config>::rejected(NonFatalException("The player has no entry in the tournament " + id));
    return service.getTournamentConfig(id).then(
        [](const TournamentServiceApi::Config& config) { return Config(config); });
}

Promise<> StandingsScorecardModalController::showTournament(const Config& config) {
    const auto division = playersDivision(config, tournamentEntry);
    if (!division) throw NonFatalException("There is no tournament " + loadData.tournamentId);
    tournamentConfig = config;
    const bool isOver = loadData.tournamentComplete || loadData.tournamentStageComplete;
    const bool isFinal = loadData.tournamentComplete && !loadData.tournamentStageComplete;
    const bool isCard = loadData.defaultView == PauseLoadData::Option::VIEW_SCORECARD;
    standingsFrameTitle->setText(isCard ? translate("tournaments", "scorecard-title")
                                        : translate("tournaments",
                                                    isFinal ? "division-final-standings" : "division-standings",
                                                    {{"division", division->getName()}}));
    closeButton->setActive(isOver);
    header->node().setActive(!loadData.forceHideHeaderAndButtons);
    if (loadData.forceHideHeaderAndButtons) return Promise<>::resolved();
    const Promise<> pictured = header->showTournament(config, loadData.tournamentImageUrl);
    if (isOver)
        header->showStatus(isFinal ? translate("tournaments", "complete") : statusOfRound());
    else
        header->countDown();
    return pictured;
}

std::string StandingsScorecardModalController::statusOfRound() const {
    const auto& stage = loadData.defaultStageViewing;
    if (!stage || !tournamentEntry) return translate("tournaments", "complete-round");
    return translate("tournaments", tournamentEntry->hasMissedCut(*stage) ? "missed-cutline" : "status-advanced");
}

TournamentStandingsLoadData StandingsScorecardModalController::getStandingsData() const {
    return {.tournamentId = loadData.tournamentId,
            .tournamentConfig = tournamentConfig,
            .defaultStageViewing = loadData.defaultStageViewing,
            .forced = loadData.forced,
            .currentHoleIndex = loadData.currentHoleIndex};
}

void StandingsScorecardModalController::beginShow() {
    UIScreen::beginShow();
    const bool isCard = loadData.defaultView == PauseLoadData::Option::VIEW_SCORECARD && loadData.scorecardViewLoadData;
    if (isCard)
        subViews->loadView(scorecardView.get(), *loadData.scorecardViewLoadData);
    else
        subViews->loadView(standingsView.get(), getStandingsData());
    // Locked until the server has answered: nobody can close the table before they have seen what they have won.
    if (const auto collect = std::exchange(loadData.collect, nullptr))
        lockedWhile("CLAIM_TOURNAMENT_PRIZE", collect())
            .then(this, [this](const OpenMysteryRewardsLoadData& won) { prizes->show(won); })
            .ifPossible();
}

void StandingsScorecardModalController::closed() {
    if (loadData.hidePromise) loadData.hidePromise->resolveIfPending();
}

Promise<> StandingsScorecardModalController::onBackButton() {
    dismiss();
    return Promise<>::resolved();
}

}
