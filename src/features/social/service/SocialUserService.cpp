/*
 * Fetches and changes social profiles through server commands and keeps the fetched ones in a
 * cache by user id. Lookups of other players reach the server through the cache's batch loader.
 * The player's own profile is asked for directly and then put into the same cache. Both profile
 * changes end in takeUpdate, which updates the signed-in user, drops the cached entry and
 * publishes the event.
 */
#include "features/social/service/SocialUserService.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"

namespace Game {

static constexpr auto infoLifetime = std::chrono::minutes(60);
// With at most 10 ids in a batch, 25 ids take at least three commands.
static constexpr int mostInfos = 1024, mostInBatch = 10;
static constexpr float batchDelay = 0.2f;  // seconds

// The same player is cached in two services. Dropping only one entry would leave old data wherever
// the other is read.
void forgetPlayer(const std::string& userId) {
    getService<SocialUserServiceApi>().invalidateSocialUserInfo(userId);
    getService<UserServiceApi>().invalidateUserSummaryCache(userId);
}

SocialUserService::SocialUserService() : connection(getService<ConnectionServiceApi>()) {}

std::unique_ptr<ICache<std::string, SocialUserInfo>> SocialUserService::makeCache() {
    using Loader = BatchLoader<std::string, SocialUserInfo>;
    auto fetch = [this](const Loader::Keys& ids, Promise<Loader::Values> values) {
        GetSocialUserInfoCommand::Params asked;
        for (auto& id : ids) asked.userIds.push_back(id);
        connection.runCommand<GetSocialUserInfoCommand>(asked)
            .then(this,
                  [values](const GetSocialUserInfoCommand::Result& result) {
                      // The result is const, so a copy is made that can be changed and then moved
                      // on.
                      auto users = result.socialUsers;
                      // Fills in userId from the map key, so that an info still says whose it is
                      // once it is taken out of the map.
                      for (auto& [id, info] : users) info.userId = id;
                      values.resolve(std::move(users));
                  })
            .catchError(this, [values](const Failure& failure) { values.reject(failure); });
    };
    return CacheBuilder<std::string, SocialUserInfo>()
        .setBatchLoader(std::move(fetch), batchDelay, mostInBatch)
        .setMaxTimeToLive(infoLifetime)
        .setEvictionPolicy(LRU_POLICY<std::string, SocialUserInfo>(mostInfos))
        .retryFailures()
        .build();
}

Promise<Pair<std::optional<SocialUserInfo>, NetworkIdentity>> SocialUserService::getMySocialUserInfo() {
    return connection.runCommand<GetCurrentSocialUserInfoCommand>().then(
        this, [this](const GetCurrentSocialUserInfoCommand::Result& result) {
            Pair<std::optional<SocialUserInfo>, NetworkIdentity> mine{result.socialUser, result.networkIdentity};
            // Without a signed-in id there is no key to cache under, and without a profile nothing
            // to cache. The event is published and the pair returned in either case.
            if (auto id = getService<UserServiceApi>().getUserId(); id && mine.first) {
                // Set before the copy goes into the cache, or the cached info would lack its id.
                mine.first->userId = *id;
                socialUserCache->set(*id, *mine.first);
            }
            socialInfoUpdated.publish({.socialUserInfo = mine.first, .networkIdentity = mine.second});
            return mine;
        });
}

SocialUserInfo SocialUserService::takeUpdate(const UpdateUserNameCommand::Result& result) {
    // Thrown before anything is changed: user, cache and subscribers stay as they were, and the
    // caller's promise is rejected.
    if (result.exception) throw NonFatalException(result.exception->errorCode);
    std::optional<SocialUserInfo> updated = result.updatedSocialInfo;
    if (auto user = getService<UserServiceApi>().getUser()) {
        if (updated) {
            updated->userId = user->id;
            user->username = updated->name;
            user->profilePicURL = updated->imageUrl;
        }
        // Done even if the server sent no new info, so that the next lookup does not get the entry
        // from before the change.
        invalidateSocialUserInfo(user->id);
    }
    socialInfoUpdated.publish({.socialUserInfo = updated, .networkIdentity = result.networkIdentity});
    // Without new info the caller gets a default SocialUserInfo, while the event carries an unset
    // one.
    return updated.value_or(SocialUserInfo());
}

Promise<SocialUserInfo> SocialUserService::updateUserName(const std::string& name) {
    return connection.runCommand<UpdateUserNameCommand>({name}).then(
        this, [this](const UpdateUserNameCommand::Result& result) { return takeUpdate(result); });
}

Promise<SocialUserInfo> SocialUserService::updateUserProfileImage(std::string pngBytes, const std::string& stockImage) {
    // Turns empty text into an unset field. With pngBytes "" and stockImage "cat", only stockImage
    // has a value.
    auto given = [](const std::string& text) { return text.empty() ? std::nullopt : std::optional(text); };
    const UpdateUserProfileImageCommand::Params picture{given(pngBytes), given(stockImage)};
    return connection.runCommand<UpdateUserProfileImageCommand>(picture).then(
        this, [this](const UpdateUserNameCommand::Result& result) { return takeUpdate(result); });
}

Promise<Map<std::string, std::string>> SocialUserService::getFriendUserIds(
    SNID network, const std::vector<std::string>& networkUserIds) {
    // This answer is not cached: each call sends a command.
    return connection.runCommand<GetFriendUserIdsCommand>({network, networkUserIds})
        .then(this, [](const GetFriendUserIdsCommand::Result& result) { return result.friendUserIds; });
}

}
