#pragma once
#include "models/UserSummary.h"
#include "ui/views/Window.h"

namespace Game {

// Whose balls the screen shows.
struct BallCollectionLoadData {
    UserSummary userSummary;
    SocialUserInfo socialUserInfo;
};
inline constexpr Window<OrNone<BallCollectionLoadData>> ballCollectionScreen{
    "Blueprints/Screens/BallCollection/BallCollectionScreen"};

// Released balls of the player's collection. One that is used up stays collected.
int collectedBalls(const UserSummary& userSummary);

}
