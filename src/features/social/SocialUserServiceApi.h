#pragma once
#include <string>

#include "core/collections/Pair.h"
#include "core/events/EventHub.h"
#include "engine/async/Promise.h"
#include "models/UserSummary.h"

namespace Game {

// The player's own name and picture, and the account that they belong to.
struct CurrentUserSocialInfoUpdatedEvent : EventHubEvent {
    std::optional<SocialUserInfo> socialUserInfo;
    NetworkIdentity networkIdentity;
};

// Names and pictures of players, as the server has them. Screens ask UserInfoManager, which always has an answer.
class SocialUserServiceApi {
public:
    virtual ~SocialUserServiceApi() = default;

    virtual Promise<Pair<std::optional<SocialUserInfo>, NetworkIdentity>> getMySocialUserInfo() = 0;
    virtual Promise<SocialUserInfo> getSocialUserInfo(const std::string& userId) = 0;  // kept for an hour
    virtual void invalidateSocialUserInfo(const std::string& userId) = 0;

    // Both are rejected with the server's code as the message, such as "INVALID_PROFANE".
    virtual Promise<SocialUserInfo> updateUserName(const std::string& name) = 0;
    // The picture is a PNG file, or a ready-made one by its name. Without either, the player has none.
    virtual Promise<SocialUserInfo> updateUserProfileImage(std::string pngBytes, const std::string& stockImage) = 0;

    // Finds players by their ids on a social network, and gives their ids here. People who do not play are left out.
    virtual Promise<Map<std::string, std::string>> getFriendUserIds(SNID network,
                                                                    const std::vector<std::string>& networkUserIds) = 0;
};

// All that is kept of a player is asked for anew the next time: name, picture and club, trophies and records. The server
// does not tell when others change them.
void forgetPlayer(const std::string& userId);

// What a new player is called from the start, in place of a name that the server has made up:
// `world.part<FirstName>()`. The program takes it from its command line.
struct FirstName {
    std::string name;
};

}
