#pragma once
#include "models/UserSummary.h"

namespace Game {

// What the screen at BlueprintPaths::BallCollectionScreen opens with: whose balls it shows.
struct BallCollectionLoadData {
    UserSummary userSummary;
    SocialUserInfo socialUserInfo;
};

}
