/*
 * Gives the friend records their field names and answers questions about open friend requests.
 * Requests in both directions lie in one list of base pointers, and their dynamic type tells sent
 * from received. The queries filter that list anew at each call, so there is no second list to
 * keep in step.
 */
#include "features/social/FriendData.h"

#include <algorithm>

namespace Game {

// Links each type name to its subclass. The filters below depend on the subclass: a message that
// is only a FriendRequestMessage stays in `messages` but counts neither as sent nor as received.
static const SubtypeOf<FriendRequestMessage, SentFriendRequestMessage> sentRequest("SentFriendRequestMessage");
static const SubtypeOf<FriendRequestMessage, ReceivedFriendRequestMessage> receivedRequest(
    "ReceivedFriendRequestMessage");

void Friend::describe(Fields<Friend>& f) {
    f("source", &Friend::source), f("networkUserIds", &Friend::networkUserIds), f("createTime", &Friend::createTime);
}
void FriendRequestMessage::describe(Fields<FriendRequestMessage>& f) {
    f("userId", &FriendRequestMessage::userId), f("timestamp", &FriendRequestMessage::timestamp);
}
void FriendData::describe(Fields<FriendData>& f) {
    f("friends", &FriendData::friends), f("messages", &FriendData::messages);
    f("blockedIds", &FriendData::blockedIds), f("removedNetworkFriendIds", &FriendData::removedNetworkFriendIds);
}
void PresenceInfo::describe(Fields<PresenceInfo>& f) {
    f("connected", &PresenceInfo::connected), f("mode", &PresenceInfo::mode), f("lastSeen", &PresenceInfo::lastSeen);
}

// The id is not among the described fields of Friend, so it is copied from the map's key. This has
// to run once `friends` is filled; an entry added afterwards keeps an empty friendId.
void FriendData::afterRead() {
    for (auto& [id, each] : friends) each.friendId = id;
}

template <class Kind>
static FriendData::Messages those(const FriendData::Messages& messages) {
    FriendData::Messages found;
    // Copies the shared pointers, not the messages, and keeps their order. A null pointer would
    // fail the cast and be left out.
    std::ranges::copy_if(messages, std::back_inserter(found),
                         [](auto& message) { return dynamic_cast<const Kind*>(message.get()); });
    return found;
}
FriendData::Messages FriendData::sentFriendRequestMessages() const { return those<SentFriendRequestMessage>(messages); }
FriendData::Messages FriendData::receivedFriendRequestMessages() const {
    return those<ReceivedFriendRequestMessage>(messages);
}
bool FriendData::hasSentFriendRequest(const std::string& id) const {
    return std::ranges::any_of(sentFriendRequestMessages(), [&](auto& sent) { return sent->userId == id; });
}
bool FriendData::hasReceivedFriendRequest(const std::string& id) const {
    return std::ranges::any_of(receivedFriendRequestMessages(), [&](auto& received) { return received->userId == id; });
}

}
