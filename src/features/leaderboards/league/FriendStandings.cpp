/*
 * Shows the player's ranking among friends, both as part of a view and in a modal.
 * FriendsListController uses the entries it is given or asks the service for them, and follow()
 * renews them when the friends have changed. FriendStandingsController loads the player's own
 * record and picks between the list, a prompt to invite friends and the player's row alone.
 * FriendsModalController turns its own load data into that of the list.
 */
#include "features/leaderboards/league/FriendStandings.h"

#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "features/social/FriendEvents.h"
#include "features/social/FriendServiceApi.h"
#include "models/User.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {

const ComponentClass<FriendsListController> friendsListClass("FriendsListController");
const ComponentClass<FriendStandingsController> friendStandingsClass("FriendStandingsController");
const ComponentClass<FriendsModalController> friendsModalClass("FriendsModalController");

// The player stands third and comes from index 5, the sixth place. Trophies fall from 11450 at
// rank 1 to 3850 at rank 9.
const ViewExample friendsExample(friendsModal, [] {
    FriendsModalLoadData friends{{}, 5, {}};
    for (int rank = 1; rank <= 9; ++rank)
        friends.entries.push_back({rank,
                                   rank == 3 ? player().id : "player-0" + std::to_string(rank * 7),
                                   {12400 - 950 * rank, 210 - 9 * rank, 90}});
    return ViewData(friends);
});

}

void FriendsListController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                      const ViewData& restoreState) {
    const auto* given = data.as<FriendsListLoadData>();
    previousIndex = given ? given->previousIndex : -1;
    friendEntries = given ? given->entries.value_or(std::vector<LeaderboardEntry>()) : std::vector<LeaderboardEntry>();
    // Data without entries still sets previousIndex, but the entries are then asked for, and
    // loading waits for them.
    if (!given || !given->entries) addLoadDependency(ask());
    RankedList::beginLoad(loadPromise, data, restoreState);
}

Promise<> FriendsListController::ask() {
    // Remembered so that follow() can tell whether the friends have changed since the last
    // request.
    friends = getService<FriendServiceApi>().getFriendUserIds();
    // Without friends there is nothing to request, and old entries must not stay.
    if (friends.empty()) {
        friendEntries.clear();
        return Promise<>::resolved();
    }
    return getService<LeaderboardServiceApi>()
        .getFriendsLeaderboardEntries()
        .then(this, [this](const std::vector<LeaderboardEntry>& found) { friendEntries = found; })
        .ifPossible();
}

Promise<> FriendsListController::follow() {
    if (friends == getService<FriendServiceApi>().getFriendUserIds()) return Promise<>::resolved();
    return ask().then(this, [this] { list->setData(rowsOf(friendEntries)); });
}

void FriendsListController::afterLoad() {
    RankedList::afterLoad();
    // Taken once, so that the same climb isn't shown on a later load. The index counts from 0 and
    // the place from 1: 5 becomes place 6, and -1 means none.
    const int before = std::exchange(previousIndex, -1);
    show(rowsOf(friendEntries), before >= 0 ? std::optional(before + 1) : std::nullopt);
}

void FriendStandingsController::describe(Fields<FriendStandingsController>& f) {
    using S = FriendStandingsController;
    f.inherit<UIView>();
    f("friendsList", &S::friendsList), f("userRow", &S::userRow);
    f("notConnected", &S::notConnected), f("inviteFriendsPrompt", &S::inviteFriendsPrompt);
}

void FriendStandingsController::beginLoad(const ViewPromise& loadPromise, const ViewData&,
                                          const ViewData& restoreState) {
    // A load dependency, because showWay() needs the record as soon as loading is over.
    addLoadDependency(getService<LeaderboardServiceApi>().getUserLeaderboardEntry().then(
        this, [this](const UserLeaderboardRecord& record) { userEntry = record; }));
    UIView::beginLoad(loadPromise, {}, restoreState);
}

void FriendStandingsController::afterLoad() {
    UIView::afterLoad();
    hear<FriendDataUpdatedEvent>(this, [this](const FriendDataUpdatedEvent&) {  // friends may be found or lost here
        // Only after follow(), since showWay() counts the entries in the list.
        friendsList->follow().then(this, [this] { showWay(); });
    });
    showWay();
}

void FriendStandingsController::showWay() {
    const bool hasFriends = !getService<FriendServiceApi>().getFriends().empty();
    notConnected->setActive(!hasFriends);
    // With friends but fewer than two entries there is nobody to compare with, so the prompt
    // appears.
    inviteFriendsPrompt->setActive(hasFriends && friendsList->getNumEntries() < 2);
    // The player's own row is needed only without friends.
    if (hasFriends) return;
    const auto own = std::make_shared<LeaderboardItemData>(userEntry.entry);
    own->isUserRow = true;
    userRow->Setup(own);
}

void FriendsModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                       const ViewData& restoreState) {
    const auto* opened = data.as<FriendsModalLoadData>();
    // The modal can't fetch entries itself, so opening it without load data fails.
    if (!opened) return loadPromise.reject(std::invalid_argument("There are no friends to show"));
    hidePromise = opened->hidePromise;
    // The entries are passed on as present, so the list has no need to ask for them again.
    UIScreen::beginLoad(loadPromise, FriendsListLoadData{opened->previousIndex, opened->entries}, restoreState);
}

}
