#pragma once
#include <functional>

#include "core/Failures.h"
#include "engine/async/Promise.h"
#include "features/social/FriendData.h"

namespace Game {

// Somebody whom the player knows from a social network.
struct SocialNetworkFriendInfo {
    NetworkIdentity networkIdentity;
    std::string name, profilePictureUrl;
};

class FriendsProvider {
public:
    virtual ~FriendsProvider() = default;
    virtual SNID getSocialNetwork() const = 0;
    virtual bool isEnabled() const = 0;
    virtual Promise<std::vector<SocialNetworkFriendInfo>> getSocialNetworkFriends() = 0;
};

// Collects friends who come online, each at most once in half an hour.
class FriendLoginSubscription {
public:
    virtual ~FriendLoginSubscription() = default;
    virtual std::vector<std::string> getLoginsAndMarkSeen() = 0;  // without those who have left again
    virtual void unsubscribe() = 0;
};

// The player's friends. What the server has told about them can be read at once. What a request changes shows with the
// next FriendDataUpdatedEvent, not in the answer to the request.
class FriendServiceApi {
public:
    using Refusal = std::optional<ServiceException>;  // none when it was done

    virtual ~FriendServiceApi() = default;

    // --- what is known; empty until the server has told it
    virtual const Map<std::string, Friend>& getFriends() const = 0;  // by id
    virtual std::vector<std::string> getFriendUserIds() const = 0;
    virtual bool isFriend(const std::string& friendId) const = 0;
    virtual const FriendData::Messages& getMessages() const = 0;
    virtual FriendData::Messages getSentFriendRequestMessages() const = 0;
    virtual bool hasMessagesFromUser(const std::string& userId) const = 0;  // a request in either direction
    virtual bool hasReceivedFriendRequestFromUser(const std::string& userId) const = 0;
    virtual bool hasSentFriendRequestToUser(const std::string& userId) const = 0;
    virtual const FriendsPresence& getCurrentPresenceInfos() const = 0;
    // The callback runs when there is somebody to collect.
    virtual std::shared_ptr<FriendLoginSubscription> subscribeForFriendLogin(
        std::function<void()> loginNotifyCallback) = 0;

    // --- requests to the server
    virtual Promise<Refusal> sendFriendRequest(const std::string& friendId) = 0;
    virtual Promise<Refusal> consumeFriendReferralCode(const std::string& referralCode) = 0;  // asks the code's owner
    virtual Promise<> cancelFriendRequest(const std::string& friendId) = 0;
    virtual Promise<> acceptFriendRequest(const std::string& friendId) = 0;
    virtual Promise<> declineFriendRequest(const std::string& friendId, bool block) = 0;
    virtual Promise<> removeFriend(const std::string& friendId, bool block) = 0;
    virtual Promise<> unblockFriendRequest(const std::string& friendId, std::optional<SNID> socialNetworkId,
                                           const std::string& socialNetworkUserId) = 0;
    virtual Promise<> sendAppInvite() = 0;  // the player has shared an invitation

    // --- social networks
    // Throws std::logic_error when the network already has a provider.
    virtual void registerProvider(std::shared_ptr<FriendsProvider> provider) = 0;
    // Friends on the network with which the player is signed in; nobody without such a network.
    virtual Promise<std::vector<SocialNetworkFriendInfo>> getSocialNetworkFriends() = 0;
    virtual std::set<SNID> getEnabledSocialNetworks() const = 0;
    virtual Promise<Refusal> addNetworkFriends(const Map<SNID, std::vector<std::string>>& networkFriends) = 0;
};

// Tells the server whom the player has invited. ReferralUserDataUpdatedEvent brings the player's own code.
class ReferralServiceApi {
public:
    virtual ~ReferralServiceApi() = default;
    virtual Promise<> sendReferUsers(const std::vector<std::string>& userIdsReferred) = 0;  // their ids on the network
};

}
