/*
 * Keeps the hub's two pages, tournaments and challenges, in step with the schedule, the clock and
 * the player's taps. Each schedule that arrives is stored and passed to updateUI, which works out
 * the entries and redraws the list only if they differ from those shown. The first schedule also
 * resolves a promise that the loading of the screen depends on, and after loading a periodic ping
 * runs updateUI again. Tabs, pages, banners and heading are set together in open, so every change
 * of page goes through it. Taps on a tournament enter by goToTournament, those on a banner by
 * openAnnounced.
 */
#include "features/tournaments/hub/TournamentHubScreenController.h"

#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "core/text/Translation.h"
#include "engine/blueprint/Blueprint.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/social/FriendWindows.h"
#include "features/tournaments/TournamentUtils.h"
#include "features/tournaments/TournamentWindows.h"
#include "features/tournaments/info/TournamentWays.h"
#include "net/PeriodicPing.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<TournamentHubScreenController> tournamentHubScreenClass("TournamentHubScreenController");

// One matching channel is enough, even if the message is in others too. It decides whether
// linkedId is looked up as the id of a challenge or as a series of tournaments.
static bool isOfChallenges(const EventMessageItem& message) {
    return std::ranges::count(message.channels, MessageItem::channel_tournament_hub_vip) > 0;
}

void TournamentHubScreenController::describe(Fields<TournamentHubScreenController>& f) {
    using S = TournamentHubScreenController;
    f.inherit<MenuScreen>();
    f("tournaments", &S::tournaments), f("noTournaments", &S::noTournaments), f("tournamentsPage", &S::tournamentsPage);
    f("challengesPage", &S::challengesPage), f("challenges", &S::challenges), f("banners", &S::banners);
    f("tabs", &S::tabs), f("heading", &S::heading);
    f.method("showTab", &S::showTab), f.method("leave", &S::leave), f.method("onLeaders", &S::onLeaders);
    f.method("onHistoryPress", &S::onHistoryPress);
    f.method("onVipHistory", &S::onVipHistory);
}

void TournamentHubScreenController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                              const ViewData& restoreState) {
    // As long as this holds a promise, no schedule has come. The listener below empties it, and
    // isLeft reads it for the same purpose.
    tournamentInfoPromise.emplace("the schedule of tournaments");
    addLoadDependency(*tournamentInfoPromise);
    hear<TournamentScheduleUpdatedEvent>(this, [this](const TournamentScheduleUpdatedEvent& event) {
        // An event without a schedule changes nothing: the old list stays and a load that waits
        // goes on waiting.
        if (!event.scheduledTournaments) return;
        scheduledTournaments = *event.scheduledTournaments;
        // Emptied before updateUI, so that isLeft judges by the new schedule if it is asked during
        // the update. It is resolved only afterwards, so the load does not go on before the list
        // is filled. Later schedules find it empty and just update.
        const auto first = std::exchange(tournamentInfoPromise, std::nullopt);
        updateUI();
        if (first) first->resolve();
    });
    challenges->placeChanged.subscribe(this, [this] { showPlace(); });
    banners->open = [this](const EventMessageItem& message) { openAnnounced(message); };
    // The host may have called it off. Until the schedule has come nobody sees the screen.
    banners->isLeft = [this](const EventMessageItem& message) {
        return tournamentInfoPromise || isOfChallenges(message) || tournamentOf(message.linkedId);
    };
    // A saved place wins over the one the screen was opened with; with neither, the default place
    // is used.
    const auto* place = restoreState.as<TournamentHubLoadData>();
    if (!place) place = data.as<TournamentHubLoadData>();
    open(place ? *place : TournamentHubLoadData());
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void TournamentHubScreenController::afterLoad() {
    UIScreen::afterLoad();
    (void)world().part<Blueprints>().readAhead({tournamentInfoScreen});  // where most taps lead
    // Entries can change with time alone, for example when a stage ends, without a new schedule.
    hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) { updateUI(); });
}

// --- its places

void TournamentHubScreenController::open(const TournamentHubLoadData& place) {
    // Any location but Tournaments belongs to the challenges page. The flag is also the tab's
    // index, 0 or 1, matching showTab.
    const bool showsChallenges = place.startingScreenLocation != TournamentHubLoadData::ScreenLocation::Tournaments;
    tabs->select(showsChallenges);
    tournamentsPage->setActive(!showsChallenges);
    challengesPage->setActive(showsChallenges);
    banners->setChannel(showsChallenges ? MessageItem::channel_tournament_hub_vip
                                        : MessageItem::channel_tournament_hub);
    // Must come before showPlace, which reads the category from challenges. The pages are switched
    // earlier for the same reason, as showPlace asks which one is active.
    if (showsChallenges) challenges->open(place);
    showPlace();
}

void TournamentHubScreenController::showTab(int tab) {
    using enum TournamentHubLoadData::ScreenLocation;
    open({tab == 0 ? Tournaments : Categories});
}

void TournamentHubScreenController::showPlace() {
    // Turning to the tournaments leaves the place within the challenges as it was, so a category
    // may still be set there. The check for the active page keeps its name out of the heading.
    const std::string& category = challenges->place().startingScreenCategory;
    heading->setText(challengesPage->isActive() && !category.empty()
                         ? TournamentUtils::getLocalizedCategoryName(category)
                         : translate("tournaments", "hub.title"));
}

ViewData TournamentHubScreenController::saveState() {
    // What is returned here comes back as restoreState in beginLoad, which opens the same page and
    // category again.
    return challengesPage->isActive() ? challenges->place() : TournamentHubLoadData();
}

void TournamentHubScreenController::leave() {
    // On the challenges page leaveCategory is tried first, and the screen is left only if it
    // returns false. On the tournaments page it is not called at all.
    if (!challengesPage->isActive() || !challenges->leaveCategory()) goBack();
}
Promise<> TournamentHubScreenController::onBackButton() {
    leave();
    return Promise<>::resolved();
}

void TournamentHubScreenController::onHistoryPress() {
    if (!passesSchool(QSchoolUnlock::UserProfiles)) return;
    openWindow(userProfileModal, {.userId = getService<UserServiceApi>().getUserId().value_or(""),
                                  .startingSection = UserProfileLoadData::Section::TOURNAMENTS});
}

void TournamentHubScreenController::onLeaders() { openWindow(tournamentLeadersModal); }
void TournamentHubScreenController::onVipHistory() { openWindow(vipTournamentHistory); }

// --- the tournaments

void TournamentHubScreenController::updateUI() {
    // The banners are updated even if the entries are the same, since they have their own
    // conditions. forgetTablesOfNewStages compares with the old entries and so has to run before
    // shown is replaced; after the move, entries must not be read.
    auto entries = hubEntries(scheduledTournaments);
    noTournaments->setActive(entries.empty());
    banners->updateBannerItems();
    if (entries == shown) return;
    forgetTablesOfNewStages(entries);
    shown = std::move(entries);
    tournaments->showAll(shown);
}

// Pairs new and old entries by tournament id, passing over section heads, which have no
// tournament. If one was shown with activeStage 1 and now has 2, the cached leaderboard of stage 2
// is dropped for the player's instance. Without an entry of the player there is no instance to
// name, and on the first fill shown is empty, so nothing is dropped.
void TournamentHubScreenController::forgetTablesOfNewStages(const std::vector<HubEntry>& entries) {
    auto& service = getService<TournamentServiceApi>();
    for (const HubEntry& entry : entries)
        for (const HubEntry& before : shown) {
            if (!entry.tournament || !before.tournament || entry.tournament->id != before.tournament->id) continue;
            const auto ownEntry = service.getUserTournamentEntry(entry.tournament->id);
            if (ownEntry && entry.activeStage != before.activeStage)
                service.invalidateLeaderboardCaches(ownEntry->tournamentInstanceId, entry.activeStage);
        }
}

// --- into a tournament

void TournamentHubScreenController::goToTournament(TournamentInfoPointer tournament) {
    AnalyticsUtils::post("enter-menu", {{"MENU", "TOURNAMENTS"}});
    // Null means there is nothing to tell, and the info screen opens at once. Otherwise it opens
    // only when the popup's promise is fulfilled; the lambda holds its own copy of the pointer
    // until then.
    const char* alert = alertFor(*tournament);
    if (!alert) return openInfoScreen(tournament);
    auto modal =
        std::make_shared<GenericModalData>(translate("common", "alert"), translate("tournaments", alert), false);
    modal->addButton("OK", translate("common", "continue"));
    UIManager::instance()->openGenericPopup(modal).then(this, [this, tournament] { openInfoScreen(tournament); });
}

void TournamentHubScreenController::openInfoScreen(const TournamentInfoPointer& tournament) {
    openWindow(tournamentInfoScreen, {tournament});
}

// Takes the first match in the order of the schedule, leaving out tournaments that are not
// accessible or have ended. Returns null if none is left.
TournamentInfoPointer TournamentHubScreenController::tournamentOf(const std::string& series) const {
    const auto found = std::ranges::find_if(scheduledTournaments, [&](const TournamentInfoPointer& each) {
        return each->config->isAccessible() && !each->config->hasEnded() && isEventOf(each->id, series);
    });
    return found == scheduledTournaments.end() ? nullptr : *found;
}

// Goes straight to the info screen, without the alert that goToTournament may show first.
bool TournamentHubScreenController::openTournamentOf(const std::string& series) {
    const auto tournament = tournamentOf(series);
    if (!tournament) return false;
    AnalyticsUtils::post("enter-menu", {{"MENU", "TOURNAMENTS"}});
    openInfoScreen(tournament);
    return true;
}

// Looks the target up again at the tap, because it may have closed since the banner was shown. A
// tournament is found in the stored schedule; a challenge has to be asked for, so its answer may
// come later.
void TournamentHubScreenController::openAnnounced(const EventMessageItem& message) {
    const auto alert = [](const char* key) {
        UIManager::instance()->openGenericPopup(translate("common", "alert"), translate("tournaments", key));
    };
    if (!isOfChallenges(message)) {
        if (!openTournamentOf(message.linkedId)) alert("hub-inactive-body");
        return;
    }
    // The id and alert are captured by value, as the callback may run after this method has
    // returned and the message is gone.
    getService<ChallengeServiceApi>().getUnlockedChallenges().then(
        this, [id = message.linkedId, alert](const auto& all) {
            const auto* challenge = all->get(id);
            if (!challenge) return alert("hub-inactive-challenge-body");
            openChallenge(*challenge).catchError(tellFailure);
        });
}

}
