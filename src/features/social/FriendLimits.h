#pragma once
#include "core/services/ServiceLocator.h"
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

}
