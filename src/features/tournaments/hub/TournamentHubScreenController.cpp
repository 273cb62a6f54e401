#include "features/tournaments/hub/TournamentHubScreenController.h"

#include "account/UserServiceApi.h"
#include "assets/BlueprintPaths.h"
#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "core/text/Translation.h"
#include "features/tournaments/TournamentWindows.h"
#include "models/User.h"
#include "net/PeriodicPing.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<TournamentHubScreenController> tournamentHubScreenClass("TournamentHubScreenController");

void TournamentHubScreenController::describe(Fields<TournamentHubScreenController>& f) {
    f.inherit<MenuScreen>();
    f("tournaments", &TournamentHubScreenController::tournaments);
    f("noTournaments", &TournamentHubScreenController::noTournaments);
}

void TournamentHubScreenController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                              const ViewData& restoreState) {
    tournamentInfoPromise.emplace("the schedule of tournaments");
    addLoadDependency(*tournamentInfoPromise);
    hear<TournamentScheduleUpdatedEvent>(this, [this](const TournamentScheduleUpdatedEvent& event) {
        if (!event.scheduledTournaments) return;
        scheduledTournaments = *event.scheduledTournaments;
        updateUI();
        if (const auto first = std::exchange(tournamentInfoPromise, std::nullopt)) first->resolve();
    });
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void TournamentHubScreenController::afterLoad() {
    UIScreen::afterLoad();
    hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) { updateUI(); });
}

void TournamentHubScreenController::beginUnload(const ViewPromise& unloadPromise) {
    if (auto* hub = EventHub::instance()) hub->unsubscribe(this);
    UIScreen::beginUnload(unloadPromise);
}

void TournamentHubScreenController::updateUI() {
    const auto user = getService<UserServiceApi>().getUser();
    const std::set<std::string> none;
    auto entries = hubEntries(scheduledTournaments, user && user->clientSettings ? user->clientSettings->hiddenTournamentIds : none);
    noTournaments->setActive(entries.empty());
    if (entries == shown) return;
    shown = std::move(entries);
    tournaments->showAll(shown);
}

// --- into a tournament

void TournamentHubScreenController::goToTournament(TournamentInfoPointer tournament) {
    AnalyticsUtils::post("enter-menu", {{"MENU", "TOURNAMENTS"}});
    const char* alert = alertFor(*tournament);
    if (!alert) return openInfoScreen(tournament);
    auto modal = std::make_shared<GenericModalData>(translate("common", "alert"), translate("tournaments", alert), false);
    modal->addButton("OK", translate("common", "continue"));
    UIManager::instance()->openGenericPopup(modal).then(this, [this, tournament] { openInfoScreen(tournament); });
}

void TournamentHubScreenController::openInfoScreen(const TournamentInfoPointer& tournament) {
    UIManager::instance()
        ->loadViewIntoLayer(BlueprintPaths::TournamentInfoScreen, LayerType::Screen, TournamentInfoLoadData{tournament})
        .catchError([](const Failure&) { return Ref<UIView>(); });
}

// --- out of sight

void TournamentHubScreenController::askToHide(TournamentInfoPointer tournament) {
    auto modal = std::make_shared<GenericModalData>(translate("tournaments", "hide-title"),
                                                    translate("tournaments", "hide-body"), true);
    modal->addButton("HIDE", translate("tournaments", "hide"));
    UIManager::instance()->openGenericPopup(modal).then(this, [this, tournament](const std::optional<std::string>& answer) {
        if (answer == "HIDE") hide(tournament->id);
    });
}

void TournamentHubScreenController::hide(const std::string& tournamentId) {
    auto& users = getService<UserServiceApi>();
    const auto user = users.getUser();
    if (!user || !user->clientSettings || !user->clientSettings->hiddenTournamentIds.insert(tournamentId).second) return;
    users.updateClientSettings(user->clientSettings).catchError([] { return false; });
    updateUI();
}

}
