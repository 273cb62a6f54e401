#pragma once
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/social/FriendServiceApi.h"
#include "models/GameDataServiceApi.h"

namespace Game {

// The host's figures about friends, such as how many somebody may have.
inline GlobalGameData::FriendConfig friendConfig() {
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    return gameData && gameData->friendConfig ? *gameData->friendConfig : GlobalGameData::FriendConfig();
}

// Why the player can ask nobody else to be friends, as a key of the file "friends"; none while there is room.
inline const char* whyNoMoreRequests() {
    const auto& friends = getService<FriendServiceApi>();
    const auto limits = friendConfig();
    if (int(friends.getFriends().size()) >= limits.maxFriends) return "max-friends";
    return int(friends.getSentFriendRequestMessages().size()) >= limits.maxFriendRequests ? "max-requests" : nullptr;
}

// Why a friend's code did not work, in the player's language.
inline std::string whyFriendCodeFailed(const ServiceException& refusal, const std::string& code) {
    const std::string& why = refusal.errorCode;
    if (why == "UNKNOWN_USER") return translate("common", "referral-code-error-own-code");
    if (why == "PREVIOUS_REFERRAL_CODE") return translate("friends", "connect-known-body");
    if (why == "MAX_FRIENDS") return translate("friends", "connect-full-body");
    if (why == "MAX_REQUESTS") return translate("friends", "connect-requests-body");
    return translate("friends", "connect-error-body", {{"code", code}});
}

}
