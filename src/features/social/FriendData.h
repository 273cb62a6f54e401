#pragma once
#include "engine/describe/Fields.h"
#include "models/User.h"

namespace Game {

struct Friend {
    enum class Source { Invited, AcceptedInvite, SocialNetwork, ingame };
    Source source{};
    Map<SNID, std::string> networkUserIds;  // the friend's ids on social networks
    Instant createTime{};                   // of the friendship
    std::string friendId;                   // the key in `friends`

    static void describe(Fields<Friend>& f);
};

// A request that nobody has answered yet.
struct FriendRequestMessage {
    static constexpr auto unknownType = UnknownType::ReadAsBase;
    std::string userId;  // the other player
    Instant timestamp{};

    virtual ~FriendRequestMessage() = default;
    static void describe(Fields<FriendRequestMessage>& f);
};
struct SentFriendRequestMessage : FriendRequestMessage {
    static void describe(Fields<SentFriendRequestMessage>& f) { f.inherit<FriendRequestMessage>(); }
};
struct ReceivedFriendRequestMessage : FriendRequestMessage {
    static void describe(Fields<ReceivedFriendRequestMessage>& f) { f.inherit<FriendRequestMessage>(); }
};

// All that the server keeps about a player's friends. It sends the whole record again with each change.
struct FriendData {
    using Messages = std::vector<std::shared_ptr<FriendRequestMessage>>;
    Map<std::string, Friend> friends;  // by their ids
    Messages messages;                 // requests in both directions, the oldest first
    std::set<std::string> blockedIds;
    // Friends on social networks whom the player has removed: they are never offered again.
    Map<SNID, std::set<std::string>> removedNetworkFriendIds;

    bool isFriend(const std::string& id) const { return friends.contains(id); }
    bool isBlocked(const std::string& id) const { return blockedIds.contains(id); }
    bool hasSentFriendRequest(const std::string& id) const;
    bool hasReceivedFriendRequest(const std::string& id) const;
    Messages sentFriendRequestMessages() const;
    Messages receivedFriendRequestMessages() const;

    void afterRead();
    static void describe(Fields<FriendData>& f);
};

// Whether somebody is online, and what they are doing.
struct PresenceInfo {
    bool connected = false;
    std::string mode;  // what they are doing, in the server's words
    Instant lastSeen{};
    static void describe(Fields<PresenceInfo>& f);
};
using FriendsPresence = Map<std::string, PresenceInfo>;  // by user id

}
