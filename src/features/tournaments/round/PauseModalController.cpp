#include "features/tournaments/round/PauseModalController.h"

#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "core/text/Translation.h"
#include "features/tournaments/Challenge.h"
#include "features/tournaments/info/TournamentWays.h"
#include "ui/views/FlowManager.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<PauseModalController> pauseModalClass("PauseModalController");

void PauseModalController::describe(Fields<PauseModalController>& f) {
    using Menu = PauseModalController;
    f.inherit<UIScreen>();
    f("saveExitLabel", &Menu::saveExitLabel), f("viewStandingsButton", &Menu::viewStandingsButton);
    f("viewScorecardButton", &Menu::viewScorecardButton), f("restartButton", &Menu::restartButton);
    f("forfeitButton", &Menu::forfeitButton), f("settings", &Menu::settings);
    f.method("onResume", &Menu::onResume), f.method("onSaveAndExit", &Menu::onSaveAndExit);
    f.method("onViewStandings", &Menu::onViewStandings), f.method("onViewScorecard", &Menu::onViewScorecard);
    f.method("onRestartRound", &Menu::onRestartRound), f.method("onForfeitRound", &Menu::onForfeitRound);
}

void PauseModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                     const ViewData& restoreState) {
    const auto* given = data.as<PauseLoadData>();
    if (!given || !given->tournamentInfo) throw std::logic_error("A pause belongs to a tournament's round");
    loadData = *given;
    tournamentService = &getService<TournamentServiceApi>();
    connect(*settings.at(0).toggle, &GlobalSettings::showShotArcs, Report{"shot_arc", "shot_arcs"});
    connect(*settings.at(1).toggle, &GlobalSettings::removePinsAfterHole,
            Report{"remove_pins_after_hole", "remove_pins_after_hole"});
    connect(*settings.at(2).toggle, &GlobalSettings::scorecardParRelative);
    const auto entry = tournamentService->getActiveUserTournamentEntry(loadData.tournamentInfo->id);
    const bool isUnderWay = entry && entry->activeMatch;  // a complete round counts, and cannot be given up
    if (loadData.tournamentInfo->connectedChallenge || !isUnderWay)
        forfeitButton->node().setActive(false);  // they can leave or begin anew instead
    if (!loadData.hasBegun)
        lockAllButTheWayOut();
    else if (!loadData.tournamentInfo->connectedChallenge)
        hear<TournamentScheduleUpdatedEvent>(
            this, [this](const auto& event) { handleTournamentScheduleUpdatedEvent(event); });
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

// --- what can be done

// A round whose tournament has left the schedule ends: there is nobody left to play against.
void PauseModalController::handleTournamentScheduleUpdatedEvent(const TournamentScheduleUpdatedEvent& event) {
    if (!event.scheduledTournaments) return;
    const std::string& id = loadData.tournamentInfo->id;
    const auto scheduled = std::ranges::find(*event.scheduledTournaments, id, [](auto& info) { return info->id; });
    if (scheduled == event.scheduledTournaments->end()) {
        onlyAllowExitNoSave();
        return choose(Option::EXIT_NO_SAVE);
    }
    const auto entry = tournamentService->getActiveUserTournamentEntry(id);
    if (!entry) return onlyAllowExitNoSave();
    const auto& config = (*scheduled)->config;
    const DivisionOf<TournamentConfigItem> division(config, entry->division);
    restartButton->setInteractable(division &&
                                   entry->getStageReplays(config->getActiveStageIndex()) < division->maxReplays);
}

void PauseModalController::onlyAllowExitNoSave() {
    isTournamentGone = true;
    saveExitLabel->setText(translate("common", "leave"));
    lockAllButTheWayOut();
}

void PauseModalController::lockAllButTheWayOut() {
    for (Button* button :
         {viewStandingsButton.get(), viewScorecardButton.get(), restartButton.get(), forfeitButton.get()})
        button->setInteractable(false);
}

// Each switch is saved at once. Its label always says what holds while the switch is on.
void PauseModalController::connect(Toggle& toggle, bool GlobalSettings::*value, std::optional<Report> report) {
    toggle.setOnSilently((*player().clientSettings).*value);
    toggle.onValueChanged.subscribe(&toggle, [value, report](bool isOn) {
        const auto& settings = player().clientSettings;
        (*settings).*value = isOn;
        getService<UserServiceApi>().updateClientSettings(settings).ifPossible();
        if (report)
            AnalyticsUtils::post(
                "change-settings",
                {{"SETTING", report->setting}, {"ACTION", std::string(report->action) + (isOn ? "_on" : "_off")}});
    });
}

// --- what is done, once the menu has closed

void PauseModalController::choose(Option option) {
    optionSelected = option;
    dismiss();
}

// The menu is gone before the player answers, so the question belongs to the UIManager.
static void askToForfeit(const std::string& tournamentId) {
    auto question = std::make_shared<GenericModalData>(translate("tournaments", "forfeit-title"),
                                                       translate("tournaments", "forfeit-body"), true,
                                                       SoundClipTypes::popupEnterNegative);
    question->addButton("KEEP", translate("tournaments", "keep-playing"));
    question->addButton("FORFEIT", translate("common", "forfeit"));
    auto* manager = UIManager::instance();
    manager->openGenericPopup(question).then(
        manager, [manager, tournamentId](const std::optional<std::string>& answer) {
            if (answer != "FORFEIT") return;
            lockedWhile("FORFEIT_TOURNAMENT", getService<TournamentServiceApi>().forfeitTournamentMatch(tournamentId))
                .then(manager, [tournamentId](bool isGivenUp) {
                    if (isGivenUp) goBackToTournament(tournamentId, RoundLeft::Ended);
                });
        });
}

void PauseModalController::openStandings() const {
    StandingsScorecardLoadData window;
    window.defaultView = optionSelected;
    window.tournamentId = loadData.tournamentInfo->id;
    window.tournamentConfig = loadData.tournamentInfo->config;
    window.scorecardViewLoadData = loadData.scorecardViewLoadData;
    window.forced = loadData.forced;
    window.currentHoleIndex = loadData.currentHoleIndex;
    openWindow(standingsScorecardModal, window);
}

void PauseModalController::didHide() {
    UIScreen::didHide();
    const auto& tournament = loadData.tournamentInfo;
    switch (optionSelected) {
        case Option::RESUME: break;
        case Option::EXIT_NO_SAVE:
        case Option::SAVE_EXIT:
            if (tournament->connectedChallenge) {
                tournamentService->exitEvent(*tournament->connectedChallenge);
                goBackToChallenge(tournament->connectedChallenge);
                break;
            }
            tournamentService->exitEvent(tournament->id);
            goBackToTournament(tournament->id,
                               optionSelected == Option::SAVE_EXIT ? RoundLeft::Waits : RoundLeft::Ended);
            break;
        case Option::VIEW_STANDINGS:
        case Option::VIEW_SCORECARD: openStandings(); break;
        case Option::RESTART_ROUND:
            if (tournament->connectedChallenge)
                FlowManager::instance()->restartChallenge(tournament, "In-game");
            else
                FlowManager::instance()->restartTournament(tournament, loadData.restartPromise, "In-game", true);
            break;
        case Option::FORFEIT_ROUND: askToForfeit(tournament->id); break;
    }
}

}
