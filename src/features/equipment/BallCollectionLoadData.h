#pragma once
#include "models/UserSummary.h"

namespace Game {

// What the screen at BlueprintPaths::BallCollectionScreen opens with: whose balls it shows.
struct BallCollectionLoadData {
    UserSummary userSummary;
    SocialUserInfo socialUserInfo;
};

// Released balls of the player's collection. One that is used up stays collected.
int collectedBalls(const UserSummary& userSummary);

}
