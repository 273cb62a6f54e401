/*
 * Finds the name and picture to show for a golfer's id. The id is tried first against the golfers
 * built into the client, then against the overrides held in memory, and then the server is asked.
 * An override without a picture still goes to the server for one. What the server finds is held
 * back until the loading of its picture has ended, and a failure turns into a placeholder golfer.
 */
#include "features/social/UserInfoManager.h"

#include "account/LoginManager.h"
#include "assets/AssetManager.h"
#include "core/Failures.h"
#include "core/services/ServiceLocator.h"
#include "core/startup/StartupInitializerManager.h"
#include "core/text/PlayerText.h"
#include "engine/text/PlainText.h"
#include "features/social/SocialUserServiceApi.h"

namespace Game {

static const ComponentClass<UserInfoManager> userInfoManagerClass("Game.UserInfoManager");

static constexpr int longestName = 14;  // every place has room for it
static constexpr std::string_view introBotPrefix = "bot:intro:";

void UserInfoManager::created() {
    SceneBehaviourSingleton::created();
    if (auto* initializers = StartupInitializerManager::instance())
        initializers->addInitializer<LoginManager>(this, &UserInfoManager::startupInitializer);
}
// Ends at once, as nothing is prepared ahead: names are looked up when somebody asks.
Routine UserInfoManager::startupInitializer() { co_return; }

std::optional<Pair<std::string, std::string>> UserInfoManager::getBotInfoIfIsBot(const std::string& userId) const {
    // The prefix alone is not enough, a number must be readable after it: "bot:intro:3" is known
    // here, "bot:intro:x" is not.
    const bool isIntroBot =
        userId.starts_with(introBotPrefix) && readNumber<int>(std::string_view(userId).substr(introBotPrefix.size()));
    if (userId != ftueBotUserId && !isIntroBot) return std::nullopt;
    return Pair<std::string, std::string>{"Robin", "Images/bot-photos/robin"};
}

Promise<SocialUserInfo> UserInfoManager::getSocialUserInfoData(const std::string& userId) {
    using Answer = Promise<SocialUserInfo>;
    if (userId.empty()) return Answer::rejected(NonFatalException("invalid user id"));
    if (auto bot = getBotInfoIfIsBot(userId))
        return Answer::resolved(SocialUserInfo{.userId = userId, .name = bot->first, .imageUrl = bot->second});
    const SocialUserInfo* instead = overrides.get(userId);
    if (instead && !instead->imageUrl.empty()) return Answer::resolved(*instead);
    // Empty means that the server's name is used.
    const std::string newName = instead ? instead->name : "";  // with the player's own picture
    return getService<SocialUserServiceApi>()
        .getSocialUserInfo(userId)
        .then(this,
              [this, newName](const SocialUserInfo& found) {
                  SocialUserInfo shown = found;
                  // The server's name is cut to 14 characters, but a name from an override is
                  // shown as it was given.
                  shown.name = newName.empty() ? NameUtil::trimToLength(shown.name, longestName) : newName;
                  return withPicture(std::move(shown));
              })
        .catchError(this, [userId, newName] {
            // An override's name outlives the failure, so such a guest does not become "A GOLFER".
            return SocialUserInfo{
                .userId = userId, .name = newName.empty() ? UNKNOWN_NAME : newName, .imageUrl = UNKNOWN_IMAGE};
        });
}

Promise<SocialUserInfo> UserInfoManager::withPicture(SocialUserInfo info) {
    if (info.imageUrl.empty()) info.imageUrl = UNKNOWN_IMAGE;
    if (info.imageUrl == UNKNOWN_IMAGE || !AssetManager::instance())
        return Promise<SocialUserInfo>::resolved(std::move(info));
    Promise<SocialUserInfo> shown;
    // Resolves whether the picture loads or not, so a broken picture cannot keep a name from being
    // shown.
    AssetManager::instance()
        ->loadTexture(info.imageUrl)
        .finally(this, [shown, info] { shown.resolve(info); })
        .ifPossible();
    return shown;
}

}
