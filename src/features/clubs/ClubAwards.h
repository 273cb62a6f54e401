#pragma once
#include "engine/async/Promise.h"
#include "features/clubs/GuildInfo.h"
#include "models/UserSummary.h"

namespace Game {

// Somebody whose awards are shown.
struct ClubAwardsScreenData {
    GuildInfoPointer clubInfo;  // his club; none without one
    UserSummary userSummary;
    SocialUserInfo socialUserInfo;
};

// What he has won with his clubs: on their page in the club house, which opens for it. All popups close.
Promise<> showClubAwards(const ClubAwardsScreenData& data);

}
