#pragma once
#include "core/collections/Pair.h"
#include "core/services/SceneBehaviourSingleton.h"
#include "models/UserSummary.h"

namespace Game {

// Gives screens the name and picture of any golfer: players, computer golfers, and guests with a name of their own.
class UserInfoManager : public SceneBehaviourSingleton<UserInfoManager> {
public:
    static constexpr const char* UNKNOWN_IMAGE = "Images/UserPhotoDefault";
    static constexpr const char* UNKNOWN_NAME = "A GOLFER";  // for somebody whom the server does not know
    static constexpr const char* BotPrefix = "bot:";
    static constexpr const char* ftueBotUserId = "bot:ftue:1:1";  // the opponent of the first match

    // Rejected only for an empty id. The picture has been fetched by then, so that a row shows both at once. The record
    // is shared: only read it.
    Promise<SocialUserInfo> getSocialUserInfoData(const std::string& userId);
    // The name and the built-in picture of a golfer whom the client knows by itself; none for all others.
    std::optional<Pair<std::string, std::string>> getBotInfoIfIsBot(const std::string& userId) const;
    static bool isBot(const std::string& userId) { return userId.starts_with("bot:tournament"); }

    // Shown instead of what the server says.
    void addSocialInfoOverride(const std::string& userId, SocialUserInfo info) { overrides[userId] = std::move(info); }
    void removeSocialInfoOverride(const std::string& userId) { overrides.erase(userId); }

    void created() override;
    Routine startupInitializer();  // once it has ended there are answers

private:
    Promise<SocialUserInfo> withPicture(SocialUserInfo info);
    Map<std::string, SocialUserInfo> overrides;
};

}
