/*
 * Declares the service behind SocialUserServiceApi, which answers lookups by user id from one
 * cache. Reading and invalidating go straight to that cache, and the other calls send commands.
 * What becomes known about the player's own profile is announced through one published event.
 */
#pragma once
#include "core/cache/GenericCache.h"
#include "core/events/EventHub.h"
#include "features/social/SocialUserServiceApi.h"
#include "features/social/service/SocialUserCommands.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

class SocialUserService final : public Object, public SocialUserServiceApi {
public:
    SocialUserService();

    Promise<Pair<std::optional<SocialUserInfo>, NetworkIdentity>> getMySocialUserInfo() override;
    Promise<SocialUserInfo> getSocialUserInfo(const std::string& userId) override {
        return socialUserCache->get(userId);
    }
    void invalidateSocialUserInfo(const std::string& userId) override { socialUserCache->invalidate(userId); }
    Promise<SocialUserInfo> updateUserName(const std::string& name) override;
    Promise<SocialUserInfo> updateUserProfileImage(std::string pngBytes, const std::string& stockImage) override;
    Promise<Map<std::string, std::string>> getFriendUserIds(SNID network,
                                                            const std::vector<std::string>& networkUserIds) override;

private:
    std::unique_ptr<ICache<std::string, SocialUserInfo>> makeCache();
    SocialUserInfo takeUpdate(const UpdateUserNameCommand::Result& result);

    ConnectionServiceApi& connection;
    /* Must stay below connection: members are initialised in the order of declaration, and
       makeCache builds a loader that uses connection through this. */
    std::unique_ptr<ICache<std::string, SocialUserInfo>> socialUserCache = makeCache();
    Published<CurrentUserSocialInfoUpdatedEvent> socialInfoUpdated;
};

}
