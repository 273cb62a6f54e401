/*
 * Runs the leaderboards window, two of its tabs and the button that opens it. The league tab
 * remembers the id of the league it was loaded for and compares it with the player's on each
 * periodic ping; when they differ, it reopens the whole window. The global tab fetches two slices
 * of the ranking while it loads and joins them into one list afterwards. The button first asks the
 * school whether the player may enter.
 */
#include "features/leaderboards/league/LeagueLeaderboardsController.h"

#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/CrashManager.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/leaderboards/league/LeagueStandings.h"
#include "models/User.h"
#include "net/PeriodicPing.h"
#include "ui/lists/ListViewController.h"
#include "ui/views/UIManager.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {

const ComponentClass<LeagueLeaderboardsController> leaderboardsClass("LeagueLeaderboardsController");
const ComponentClass<MyLeagueStandingsController> myLeagueClass("MyLeagueStandingsController");
const ComponentClass<GlobalStandingsController> globalStandingsClass("GlobalStandingsController");

const ViewExample leaderboardsExample(leagueLeaderboardsModal);
// Empty means that the player is in no league, so callers can compare two results without a
// separate flag. The player's leagueUserData must already be set here.
std::string presentLeague() {
    const User& user = player();
    return user.leagueUserData->currentLeague ? user.leagueUserData->currentLeague->leagueId : "";
}

}

// --- the screen

void LeagueLeaderboardsController::describe(Fields<LeagueLeaderboardsController>& f) {
    f.inherit<UIScreen>();
    f("tabGroup", &LeagueLeaderboardsController::tabGroup);
}

void LeagueLeaderboardsController::created() {
    UIScreen::created();
    // Tabs are told apart by index alone: 0 is the league, 1 the friends, and any other index
    // counts as GLOBAL. The order of the toggles in the group therefore decides what is reported.
    tabGroup->onSelected.subscribe(this, [](int tab) {
        const char* what = tab == 0 ? "MY_LEAGUE" : tab == 1 ? "FRIENDS" : "GLOBAL";
        AnalyticsUtils::post("enter-menu", {{"MENU", "leaderboards"}, {"WHAT", what}});
    });
}

// --- the player's league

void MyLeagueStandingsController::describe(Fields<MyLeagueStandingsController>& f) {
    f.inherit<UIView>();
    f.event("onLeague", &MyLeagueStandingsController::onLeague);
    f.event("onNoLeague", &MyLeagueStandingsController::onNoLeague);
}

void MyLeagueStandingsController::beginLoad(const ViewPromise& loadPromise, const ViewData&,
                                            const ViewData& restoreState) {
    // Set before the ping is heard, since followLeague measures every later change against it.
    shownLeague = presentLeague();
    hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) { followLeague(); });
    if (shownLeague.empty()) {
        onNoLeague();
        return UIView::beginLoad(loadPromise, {}, restoreState);
    }
    onLeague();
    getService<LeagueServiceApi>()
        .getLeagueLeaderboard(shownLeague)
        .then(this,
              [=, this](const LeagueLeaderboard& table) {
                  // The answer comes after this method has returned, so the promise and the
                  // restore state are captured by copy.
                  UIView::beginLoad(loadPromise, StandingsListLoadData{table}, restoreState);
              })
        .catchError(this, [loadPromise](const Failure& failure) {
            CrashManager::logNonFatalHandledException(failure);
            loadPromise.rejectIfPending(failure);
        });
}

// Acts only once the view is fully shown and lies inside the current popup; under another popup it
// waits for a later ping. Joining a first league or dropping out of one counts as a change too,
// because no league is the empty id.
void MyLeagueStandingsController::followLeague() {
    const UIView* screen = UIManager::instance()->getUILayer(LayerType::Popups)->getCurrentView();
    const bool isSeen = doneShowing && isShowing && screen && node().isInside(screen->node());
    if (!isSeen || shownLeague == presentLeague()) return;
    // Updated before the unloading starts, so that a ping during it finds no difference and does
    // not reopen the window twice.
    shownLeague = presentLeague();
    // Bound to the UIManager and not to this view, which goes away with the popup it unloads.
    UIManager::instance()->unloadViewForLayer(LayerType::Popups).then(UIManager::instance(), [] {
        openWindow(leagueLeaderboardsModal);
    });
}

// --- everybody

void GlobalStandingsController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                          const ViewData& restoreState) {
    auto& board = getService<LeaderboardServiceApi>();
    // Both requests are added before the base class begins loading, because afterLoad reads both
    // results.
    addLoadDependency(board.getLocalLeaderboardEntries().then(
        this, [this](const std::vector<LeaderboardEntry>& found) { localEntries = found; }));
    addLoadDependency(
        board.getLeaderboardEntriesRange(1, topRanks).then(this, [this](const std::vector<LeaderboardEntry>& found) {
            topTenEntries = found;
        }));
    RankedList::beginLoad(loadPromise, data, restoreState);
}

void GlobalStandingsController::afterLoad() {
    RankedList::afterLoad();
    auto all = topTenEntries;
    // Places up to topRanks are already in the first slice. With neighbours at 8 to 14, the places
    // 8, 9 and 10 are dropped and 11 to 14 follow the top ten, so nobody appears twice.
    std::ranges::copy_if(localEntries, std::back_inserter(all),
                         [](const LeaderboardEntry& entry) { return entry.rank > topRanks; });
    auto rows = rowsOf(all);
    showLeftOutPlaces(rows);
    show(std::move(rows));
}

namespace {

struct LeaderboardsButton final : Component {
    void open() {
        // Comes before the analytics, so a refused tap is not counted as a visit; passesSchool has
        // then already opened the popup that explains why.
        if (!passesSchool(QSchoolUnlock::Leaderboard)) return;
        AnalyticsUtils::post("enter-menu", {{"MENU", "leaderboards"}});
        openWindow(leagueLeaderboardsModal);
    }
    static void describe(Fields<LeaderboardsButton>& f) { f.method("open", &LeaderboardsButton::open); }
};
const ComponentClass<LeaderboardsButton> leaderboardsButtonClass("LeaderboardsButton");

}

}
