#pragma once
#include "engine/async/Promise.h"
#include "features/clubs/GuildInfo.h"
#include "models/UserSummary.h"

namespace Game {

using namespace engine;

// What a player has won in clubs: a window over whatever shows him.
struct ClubAwardsScreenData {
    GuildInfoPointer clubInfo;  // his club, or none
    UserSummary userSummary;
    SocialUserInfo socialUserInfo;
};
Promise<> showClubAwards(ClubAwardsScreenData data);  // resolves when it is there

}
