/*
 * Shows the pause menu over a round and carries out what the player picks there. Each button
 * handler stores an option and dismisses the menu; didHide then acts on the stored option, so
 * leaving, restarting, forfeiting or opening the standings starts only once the menu is hidden.
 * beginLoad must get the data of a tournament's round; it connects the switches and decides which
 * buttons can be used. While the menu is open, a change of the schedule can lock buttons or choose
 * the exit by itself.
 */
#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "core/text/Translation.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "features/tournaments/Challenge.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "features/tournaments/TournamentWindows.h"
#include "features/tournaments/info/TournamentWays.h"
#include "models/User.h"
#include "ui/views/FlowManager.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"
#include "ui/views/UIScreen.h"

namespace Game {

// The menu is gone before the player answers, so the question belongs to the round.
static void askToForfeit(const std::string& tournamentId) {
    auto question = std::make_shared<GenericModalData>(translate("tournaments", "forfeit-title"),
                                                       translate("tournaments", "forfeit-body"), true,
                                                       SoundClipTypes::popupEnterNegative);
    question->addButton("KEEP", translate("tournaments", "keep-playing"));
    question->addButton("FORFEIT", translate("common", "forfeit"));
    // The callbacks are tied to this object instead of the menu, and hold the tournament's id by
    // value, since the menu's load data may be gone by the time an answer comes.
    auto* round = UIManager::placeOfPlayer();
    UIManager::instance()->openGenericPopup(question).then(
        round, [round, tournamentId](const std::optional<std::string>& answer) {
            // An empty answer is unequal to the key as well, so only the forfeit button goes on
            // from here.
            if (answer != "FORFEIT") return;
            lockedWhile("FORFEIT_TOURNAMENT", getService<TournamentServiceApi>().forfeitTournamentMatch(tournamentId))
                .then(round, [tournamentId](bool isGivenUp) {
                    // If the server does not confirm, the player stays in the round.
                    if (isGivenUp) goBackToTournament(tournamentId, RoundLeft::Ended);
                });
        });
}

// The pause menu of a round. What the player has chosen begins when it has closed.
class PauseModalController final : public UIScreen {
public:
    using Option = PauseLoadData::Option;

    void onResume() { choose(Option::RESUME); }
    // The same button serves both exits: once the tournament or the entry is gone, there is no
    // round left to come back to.
    void onSaveAndExit() { choose(isTournamentGone ? Option::EXIT_NO_SAVE : Option::SAVE_EXIT); }
    void onViewStandings() { choose(Option::VIEW_STANDINGS); }
    void onViewScorecard() { choose(Option::VIEW_SCORECARD); }
    void onRestartRound() { choose(Option::RESTART_ROUND); }
    void onForfeitRound() { choose(Option::FORFEIT_ROUND); }

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        const auto* given = data.as<PauseLoadData>();
        if (!given || !given->tournamentInfo) throw std::logic_error("A pause belongs to a tournament's round");
        loadData = *given;
        tournamentService = &getService<TournamentServiceApi>();
        // The switches are told apart only by their place in the list, so the layout must hold
        // them in this order. With fewer than three, at() throws.
        connect(*settings.at(0).toggle, &GlobalSettings::showShotArcs, Report{"shot_arc", "shot_arcs"});
        connect(*settings.at(1).toggle, &GlobalSettings::removePinsAfterHole,
                Report{"remove_pins_after_hole", "remove_pins_after_hole"});
        // Without a report, this switch is saved but not sent to analytics.
        connect(*settings.at(2).toggle, &GlobalSettings::scorecardParRelative);
        const auto entry = tournamentService->getActiveUserTournamentEntry(loadData.tournamentInfo->id);
        const bool isUnderWay = entry && entry->activeMatch;  // a complete round counts, and cannot be given up
        // The forfeit button is hidden, not just locked, in challenges and when no match is
        // active.
        if (loadData.tournamentInfo->connectedChallenge || !isUnderWay)
            forfeitButton->node().setActive(false);  // they can leave or begin anew instead
        // Before the round has begun the schedule is not heard at all. Otherwise its handler could
        // make the restart button usable again after this lock.
        if (!loadData.hasBegun)
            lockAllButTheWayOut();
        else if (!loadData.tournamentInfo->connectedChallenge)
            hear<TournamentScheduleUpdatedEvent>(
                this, [this](const auto& event) { handleTournamentScheduleUpdatedEvent(event); });
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }

    void didHide() override {
        UIScreen::didHide();
        const auto& tournament = loadData.tournamentInfo;
        // If the menu is hidden without a choice, the option still has its initial value, RESUME,
        // and nothing happens.
        switch (optionSelected) {
            case Option::RESUME: break;
            case Option::EXIT_NO_SAVE:
            case Option::SAVE_EXIT:
                // A saved round is left waiting, so that it can be taken up again; without saving
                // it counts as ended.
                leaveRound(*tournament, optionSelected == Option::SAVE_EXIT ? RoundLeft::Waits : RoundLeft::Ended);
                break;
            case Option::VIEW_STANDINGS:
            case Option::VIEW_SCORECARD: openStandings(); break;
            case Option::RESTART_ROUND:
                // Only the tournament's way takes the restart promise along. The round that opened
                // the menu listens to it, to learn that it has ended.
                if (tournament->connectedChallenge)
                    FlowManager::instance()->restartChallenge(tournament, "In-game");
                else
                    FlowManager::instance()->restartTournament(tournament, loadData.restartPromise, "In-game", true);
                break;
            case Option::FORFEIT_ROUND: askToForfeit(tournament->id); break;
        }
    }

    static void describe(Fields<PauseModalController>& f) {
        using Menu = PauseModalController;
        // The labels, buttons and switches are not assigned anywhere in this class. They have to
        // be filled through these names before beginLoad, which uses them without a check.
        f.inherit<UIScreen>();
        f("saveExitLabel", &Menu::saveExitLabel), f("viewStandingsButton", &Menu::viewStandingsButton);
        f("viewScorecardButton", &Menu::viewScorecardButton), f("restartButton", &Menu::restartButton);
        f("forfeitButton", &Menu::forfeitButton), f("settings", &Menu::settings);
        f.method("onResume", &Menu::onResume), f.method("onSaveAndExit", &Menu::onSaveAndExit);
        f.method("onViewStandings", &Menu::onViewStandings), f.method("onViewScorecard", &Menu::onViewScorecard);
        f.method("onRestartRound", &Menu::onRestartRound), f.method("onForfeitRound", &Menu::onForfeitRound);
    }

private:
    struct Setting {  // a preference that can be changed here
        Ref<Toggle> toggle;
        static void describe(auto& f) { f("toggle", &Setting::toggle); }
    };

    void choose(Option option) {
        // The option must be stored before the menu is dismissed, because didHide reads it.
        optionSelected = option;
        dismiss();
    }

    // A round whose tournament has left the schedule ends: there is nobody left to play against.
    void handleTournamentScheduleUpdatedEvent(const TournamentScheduleUpdatedEvent& event) {
        // An event without a list says nothing about this tournament, so the menu stays as it is.
        if (!event.scheduledTournaments) return;
        const std::string& id = loadData.tournamentInfo->id;
        const auto scheduled = std::ranges::find(*event.scheduledTournaments, id, [](auto& info) { return info->id; });
        if (scheduled == event.scheduledTournaments->end()) {
            // The flag and the label are set before the menu closes by itself, so it already shows
            // the plain exit while it goes.
            onlyAllowExitNoSave();
            return choose(Option::EXIT_NO_SAVE);
        }
        const auto entry = tournamentService->getActiveUserTournamentEntry(id);
        // The tournament is still on, but the player is no longer in it. The menu stays open, and
        // they leave when they like.
        if (!entry) return onlyAllowExitNoSave();
        const auto& config = (*scheduled)->config;
        const DivisionOf<TournamentConfigItem> division(config, entry->division);
        // With maxReplays 3, a player who has used 2 in this stage may restart (2 < 3), and one
        // who has used 3 may not. An unknown division locks the button too.
        restartButton->setInteractable(division &&
                                       entry->getStageReplays(config->getActiveStageIndex()) < division->maxReplays);
    }

    void onlyAllowExitNoSave() {
        isTournamentGone = true;
        saveExitLabel->setText(translate("common", "leave"));
        lockAllButTheWayOut();
    }

    void lockAllButTheWayOut() {
        // Resume and the exit are not in this list, so a player can always get out of the menu.
        for (Button* button :
             {viewStandingsButton.get(), viewScorecardButton.get(), restartButton.get(), forfeitButton.get()})
            button->setInteractable(false);
    }

    struct Report {  // as analytics call a setting, and the beginning of what was done to it
        const char *setting, *action;
    };

    // Each switch is saved at once. Its label always says what holds while the switch is on.
    static void connect(Toggle& toggle, bool GlobalSettings::*value, std::optional<Report> report = {}) {
        // The saved value is shown before the handler is subscribed, so that opening the menu is
        // not taken for a change and saved or reported again.
        toggle.setOnSilently((*player().clientSettings).*value);
        toggle.onValueChanged.subscribe(&toggle, [value, report](bool isOn) {
            // The settings are changed in place and then handed over whole, so the rest of the
            // game sees the new value without waiting for the server.
            const auto& settings = player().clientSettings;
            (*settings).*value = isOn;
            getService<UserServiceApi>().updateClientSettings(settings).ifPossible();
            // Turning the arcs on sends SETTING "shot_arc" and ACTION "shot_arcs_on"; turning them
            // off ends in "_off".
            if (report)
                AnalyticsUtils::post(
                    "change-settings",
                    {{"SETTING", report->setting}, {"ACTION", std::string(report->action) + (isOn ? "_on" : "_off")}});
        });
    }

    void openStandings() const {
        StandingsScorecardLoadData window;
        // Standings and scorecard share one window; the chosen option says which of them it shows
        // first.
        window.defaultView = optionSelected;
        window.tournamentId = loadData.tournamentInfo->id;
        window.tournamentConfig = loadData.tournamentInfo->config;
        window.scorecardViewLoadData = loadData.scorecardViewLoadData;
        window.forced = loadData.forced;
        window.currentHoleIndex = loadData.currentHoleIndex;
        openWindow(standingsScorecardModal, window);
    }

    PauseLoadData loadData;
    Option optionSelected = Option::RESUME;
    // Set only by onlyAllowExitNoSave and never cleared while this menu lives.
    bool isTournamentGone = false;  // or the player's entry is: then they can only leave
    TournamentServiceApi* tournamentService = nullptr;

    Ref<Label> saveExitLabel;
    Ref<Button> viewStandingsButton, viewScorecardButton, restartButton, forfeitButton;
    std::vector<Setting> settings;  // shot arcs, pins that go after a hole, scores against par
};
static const ComponentClass<PauseModalController> pauseModalClass("PauseModalController");

}
