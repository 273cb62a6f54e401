#include "features/leaderboards/league/LeagueLeaderboardsController.h"

#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/CrashManager.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "features/leaderboards/league/LeagueStandings.h"
#include "features/social/FriendEvents.h"
#include "features/social/FriendServiceApi.h"
#include "models/User.h"
#include "net/PeriodicPing.h"
#include "ui/lists/LeftOutPlaces.h"
#include "ui/views/UIManager.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {

const ComponentClass<LeagueLeaderboardsController> leaderboardsClass("LeagueLeaderboardsController");
const ComponentClass<MyLeagueStandingsController> myLeagueClass("MyLeagueStandingsController");
const ComponentClass<FriendsListController> friendsListClass("FriendsListController");
const ComponentClass<FriendStandingsController> friendStandingsClass("FriendStandingsController");
const ComponentClass<FriendsModalController> friendsModalClass("FriendsModalController");
const ComponentClass<GlobalStandingsController> globalStandingsClass("GlobalStandingsController");

const ViewExample leaderboardsExample(leagueLeaderboardsModal);
const ViewExample friendsExample(friendsModal, [] {
    FriendsModalLoadData friends{{}, 5, {}};
    for (int rank = 1; rank <= 9; ++rank)
        friends.entries.push_back(
            {rank,
             rank == 3 ? getService<UserServiceApi>().getUserId().value_or("") : "player-0" + std::to_string(rank * 7),
             {12400 - 950 * rank, 210 - 9 * rank, 90}});
    return ViewData(friends);
});

std::string ownId() { return getService<UserServiceApi>().getUserId().value_or(""); }

std::string presentLeague() {
    const User& user = player();
    return user.leagueUserData->currentLeague ? user.leagueUserData->currentLeague->leagueId : "";
}

LeaderboardList::Data trophyRows(const std::vector<LeaderboardEntry>& entries) {
    LeaderboardList::Data rows;
    for (auto& entry : entries) {
        rows.push_back(std::make_shared<LeaderboardItemData>(entry));
        rows.back()->isUserRow = entry.userId == ownId();
    }
    return rows;
}

}

// --- the screen

void LeagueLeaderboardsController::describe(Fields<LeagueLeaderboardsController>& f) {
    f.inherit<UIScreen>();
    f("tabGroup", &LeagueLeaderboardsController::tabGroup);
}

void LeagueLeaderboardsController::created() {
    UIScreen::created();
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
                  UIView::beginLoad(loadPromise, StandingsListLoadData{table}, restoreState);
              })
        .catchError(this, [loadPromise](const Failure& failure) {
            CrashManager::logNonFatalHandledException(failure);
            loadPromise.rejectIfPending(failure);
        });
}

void MyLeagueStandingsController::followLeague() {
    const UIView* screen = UIManager::instance()->getUILayer(LayerType::Popups)->getCurrentView();
    const bool isSeen = doneShowing && isShowing && screen && node().isInside(screen->node());
    if (!isSeen || std::exchange(shownLeague, presentLeague()) == presentLeague()) return;
    UIManager::instance()->unloadViewForLayer(LayerType::Popups).then(UIManager::instance(), [] {
        openWindow(leagueLeaderboardsModal);
    });
}

// --- the player's friends

void FriendsListController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                      const ViewData& restoreState) {
    const auto* given = data.as<FriendsListLoadData>();
    previousIndex = given ? given->previousIndex : -1;
    friendEntries = given ? given->entries.value_or(std::vector<LeaderboardEntry>()) : std::vector<LeaderboardEntry>();
    if (!given || !given->entries) addLoadDependency(ask());
    RankedList::beginLoad(loadPromise, data, restoreState);
}

Promise<> FriendsListController::ask() {
    friends = getService<FriendServiceApi>().getFriendUserIds();
    friendEntries.clear();
    if (friends.empty()) return Promise<>::resolved();
    return getService<LeaderboardServiceApi>()
        .getFriendsLeaderboardEntries()
        .then(this, [this](const std::vector<LeaderboardEntry>& found) { friendEntries = found; })
        .ifPossible();
}

Promise<> FriendsListController::follow() {
    if (friends == getService<FriendServiceApi>().getFriendUserIds()) return Promise<>::resolved();
    return ask().then(this, [this] { list->setData(trophyRows(friendEntries)); });
}

void FriendsListController::afterLoad() {
    RankedList::afterLoad();
    const int before = std::exchange(previousIndex, -1);
    show(trophyRows(friendEntries), before >= 0 ? std::optional(before + 1) : std::nullopt);
}

void FriendStandingsController::describe(Fields<FriendStandingsController>& f) {
    using S = FriendStandingsController;
    f.inherit<UIView>();
    f("friendsList", &S::friendsList), f("userRow", &S::userRow);
    f("notConnected", &S::notConnected), f("inviteFriendsPrompt", &S::inviteFriendsPrompt);
}

void FriendStandingsController::beginLoad(const ViewPromise& loadPromise, const ViewData&,
                                          const ViewData& restoreState) {
    addLoadDependency(getService<LeaderboardServiceApi>().getUserLeaderboardEntry().then(
        this, [this](const UserLeaderboardRecord& record) { userEntry = record; }));
    UIView::beginLoad(loadPromise, {}, restoreState);
}

void FriendStandingsController::afterLoad() {
    UIView::afterLoad();
    hear<FriendDataUpdatedEvent>(this, [this](const FriendDataUpdatedEvent&) {  // friends may be found or lost here
        friendsList->follow().then(this, [this] { showWay(); });
    });
    showWay();
}

void FriendStandingsController::showWay() {
    const bool hasFriends = !getService<FriendServiceApi>().getFriends().empty();
    notConnected->setActive(!hasFriends);
    inviteFriendsPrompt->setActive(hasFriends && friendsList->getNumEntries() < 2);
    if (hasFriends) return;
    const auto own = std::make_shared<LeaderboardItemData>(userEntry.entry);
    own->isUserRow = true;
    userRow->Setup(own);
}

void FriendsModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                       const ViewData& restoreState) {
    const auto* opened = data.as<FriendsModalLoadData>();
    if (!opened) return loadPromise.reject(std::invalid_argument("There are no friends to show"));
    hidePromise = opened->hidePromise;
    UIScreen::beginLoad(loadPromise, FriendsListLoadData{opened->previousIndex, opened->entries}, restoreState);
}

// --- everybody

void GlobalStandingsController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                          const ViewData& restoreState) {
    auto& board = getService<LeaderboardServiceApi>();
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
    std::ranges::copy_if(localEntries, std::back_inserter(all),
                         [](const LeaderboardEntry& entry) { return entry.rank > topRanks; });
    auto rows = trophyRows(all);
    showLeftOutPlaces(rows);
    show(std::move(rows));
}

}
