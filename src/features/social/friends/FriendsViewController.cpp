/*
 * Runs the friends screen: it turns friend data into an ordered list of requests and friends and
 * remembers which friends the player has already seen. Events drive it. New friend data rebuilds
 * the list, while presence and referral changes only refresh rows that are on display. Seen
 * friends are collected in the client settings during the visit and sent when the screen unloads
 * or is destroyed, with a shared flag preventing needless saves.
 */
#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/social/FriendServiceApi.h"
#include "features/social/FriendWindows.h"
#include "features/social/SocialUserServiceApi.h"
#include "features/social/friends/FriendsList.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<FriendsViewController> friendsViewClass("FriendsViewController");

void FriendsViewController::describe(Fields<FriendsViewController>& f) {
    using View = FriendsViewController;
    f.inherit<UIScreen>();
    f("list", &View::list), f("connectedContainer", &View::connectedContainer);
    f("notConnectedContainer", &View::notConnectedContainer), f("sortBar", &View::sortBar);
    f("sortOrderUpArrow", &View::sortOrderUpArrow), f("sortOrderDownArrow", &View::sortOrderDownArrow);
    f("sortTypeLabel", &View::sortTypeLabel), f("countLabel", &View::countLabel), f("ownCode", &View::ownCode);
    f.method("onChangeSortType", &View::onChangeSortType), f.method("onChangeSortOrder", &View::onChangeSortOrder);
    f.method("onInvitePressed", &View::onInvitePressed);
}

// A player without friends sees their own code in place of the list.
void FriendsViewController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                      const ViewData& restoreState) {
    const auto& friends = getService<FriendServiceApi>();
    for (auto& id : friends.getFriendUserIds()) forgetPlayer(id);
    for (auto& request : friends.getMessages()) forgetPlayer(request->userId);
    // The rows come from this event; beginLoad itself does not build the list.
    hear<FriendDataUpdatedEvent>(this, [this](const FriendDataUpdatedEvent& event) {
        friendData = event.updatedFriendData;
        updateList();
    });
    // Only the status texts change here. The order stays, so a friend who comes online keeps their
    // place until the next updateList. Records without a row are skipped.
    hear<FriendPresenceUpdatedEvent>(this, [this](const FriendPresenceUpdatedEvent&) {
        for (auto& record : list->getData())
            if (auto* row = list->rowOf(*record)) row->updateStatus();
    });
    // The list of invited players may have changed along with the code, so the rows decide again
    // whether to show the invitation text.
    hear<ReferralUserDataUpdatedEvent>(this, [this](const ReferralUserDataUpdatedEvent& event) {
        ownCode->setText(event.referralUserData->code);
        for (auto& record : list->getData())
            if (auto* row = list->rowOf(*record)) row->showInvited();
    });
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

// --- the list

void FriendsViewController::updateList() {
    // The sort buttons can lead here before any friend data has arrived.
    if (!friendData) return;
    using Kind = FriendsItemData::Kind;
    FriendsViewList::Data rows;
    // Requests stay above the friends, received ones first, and are not affected by the chosen
    // sorting.
    for (auto& request : friendData->receivedFriendRequestMessages())
        rows.push_back(std::make_shared<FriendsItemData>(request->userId, Kind::ReceivedRequest));
    for (auto& request : friendData->sentFriendRequestMessages())
        rows.push_back(std::make_shared<FriendsItemData>(request->userId, Kind::SentRequest));
    for (auto& id : sortList()) rows.push_back(std::make_shared<FriendsItemData>(id, Kind::Friend));
    sortTypeLabel->setText(
        translate("friends", currentSort == SortType::ONLINE ? "filter-online" : "filter-date-added"));
    countLabel->setText(translate("friends", "count", {{"value", std::to_string(friendData->friends.size())}}));
    sortOrderUpArrow->setActive(!isAscending), sortOrderDownArrow->setActive(isAscending);
    // Requests count as rows, so a player with no friends but one open request still sees the
    // list. The count above covers friends only.
    connectedContainer->setActive(!rows.empty()), notConnectedContainer->setActive(rows.empty());
    sortBar->setActive(friendData->friends.size() > 1);
    list->setData(std::move(rows));
}

// Copies the sort keys first, so that presence is looked up once per friend and not in each
// comparison. A friend without a presence entry counts as offline with the default time.
std::vector<std::string> FriendsViewController::sortList() const {
    struct Place {
        std::string id;
        bool isConnected = false;
        Instant lastSeen{}, createTime{};
    };
    std::vector<Place> places;
    const auto& presence = getService<FriendServiceApi>().getCurrentPresenceInfos();
    for (auto& [id, each] : friendData->friends) {
        const PresenceInfo* info = presence.get(id);
        places.push_back({id, info && info->connected, info ? info->lastSeen : Instant(), each.createTime});
    }
    // Ascending: first those who are online, then the others, the latest visitor first.
    auto isBefore = [this](const Place& a, const Place& b) {
        // Descending swaps the operands instead of negating the result, so equal times are "not
        // before" in both directions, as a sort requires. The stable sort then leaves such friends
        // in their stored order.
        if (currentSort == SortType::DATE_ADDED)
            return isAscending ? a.createTime < b.createTime : b.createTime < a.createTime;
        // If a is online and b is not, ascending gives true == true and a comes first; descending
        // gives true == false and b does.
        if (a.isConnected != b.isConnected) return a.isConnected == isAscending;
        // For two offline friends last seen at 50 and 40, ascending puts 50 first. Online friends
        // skip this line and go by id, which runs the same way in both directions.
        if (!a.isConnected && a.lastSeen != b.lastSeen) return (a.lastSeen > b.lastSeen) == isAscending;
        return a.id < b.id;
    };
    std::ranges::stable_sort(places, isBefore);
    std::vector<std::string> ids;
    for (auto& place : places) ids.push_back(place.id);
    return ids;
}

void FriendsViewController::onChangeSortType() {
    currentSort = currentSort == SortType::ONLINE ? SortType::DATE_ADDED : SortType::ONLINE;
    updateList();
}
void FriendsViewController::onChangeSortOrder() {
    isAscending = !isAscending;
    updateList();
}
void FriendsViewController::onInvitePressed() { openWindow(friendsConnectModal); }

// --- new friends

bool FriendsViewController::noteSeen(const std::string& userId) {
    // True means the friend is new to the player. The id is added at once, so a second call
    // answers false, even before the settings are saved.
    const User& user = player();
    if (std::ranges::count(user.clientSettings->seenFriends, userId)) return false;
    user.clientSettings->seenFriends.push_back(userId);
    return hasUnsavedSettings = true;
}
void FriendsViewController::forgetFriend(const std::string& userId) {
    // An id that was not in the list erases nothing and causes no save.
    if (std::erase(player().clientSettings->seenFriends, userId)) hasUnsavedSettings = true;
}
void FriendsViewController::saveSeenFriends() {
    // Reads and clears the flag in one step, so unloading followed by destruction sends the
    // settings once, unless something changed in between.
    if (!std::exchange(hasUnsavedSettings, false)) return;
    getService<UserServiceApi>().updateClientSettings(player().clientSettings).ifPossible();
}

void FriendsViewController::beginUnload(const ViewPromise& unloadPromise) {
    saveSeenFriends();
    UIScreen::beginUnload(unloadPromise);
}
void FriendsViewController::destroyed() {
    // At shutdown the service locator may already be gone, and without it the user service cannot
    // be asked for.
    if (ServiceLocator::instance()) saveSeenFriends();
    UIScreen::destroyed();
}

}
