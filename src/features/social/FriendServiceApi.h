#pragma once
#include "engine/async/Promise.h"
#include "models/User.h"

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

struct Friend {
    std::string friendId;
};

class FriendServiceApi {
public:
    virtual ~FriendServiceApi() = default;
    virtual const Map<std::string, Friend>& getFriends() const = 0;  // by id; nobody before the server has told them
    virtual std::vector<std::string> getFriendUserIds() const = 0;
    // Throws std::logic_error when there is one for its network.
    virtual void registerProvider(std::shared_ptr<FriendsProvider> provider) = 0;
};

class ReferralServiceApi {
public:
    virtual ~ReferralServiceApi() = default;
    virtual Promise<> sendReferUsers(const std::vector<std::string>& userIdsReferred) = 0;  // ids of the network
};

}
