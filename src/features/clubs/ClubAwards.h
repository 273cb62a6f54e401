#pragma once
#include "engine/async/Promise.h"
#include "features/clubs/GuildInfo.h"
#include "models/UserSummary.h"

namespace Game {

using namespace engine;

// The data of the window with a player's club awards. The window opens over whatever shows the player.
struct ClubAwardsScreenData {
    GuildInfoPointer clubInfo;  // the player's club, or none
    UserSummary userSummary;
    SocialUserInfo socialUserInfo;
};
Promise<> showClubAwards(ClubAwardsScreenData data);  // resolves when the window is there

}
