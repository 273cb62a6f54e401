#pragma once
#include "models/User.h"
#include "models/UserSummary.h"
#include "ui/views/Window.h"

namespace Game {

// One ball, to look at, to choose and to buy.
struct BallInfoLoadData {
    std::shared_ptr<BallProgressionItem> ballProgressionItem;
    bool disableOOCFlow = false;            // disables packs that cost more gems than the player has
    std::string whereSelected = "In-game";  // for analytics; from "battle-lobby" nothing is sold
    bool forceIsPurchaseable = false;       // sells also balls that are no longer made, and those of an offer
    int forceChangeQuanity = -1;            // shown in place of what the player has; below 0 that is shown
    bool isSpecialOffer = false;            // part of an offer: only to look at
    std::function<void()> overrideSelectAction{}, dismissAction{};  // the first in place of putting it into the bag
};
inline constexpr Window<BallInfoLoadData> ballInfoModal{"Blueprints/Modals/BallInfo/BallInfoModal"};

// Opens it only to look at: somebody can win or buy so many of this ball. An unknown ball opens nothing.
void previewBall(const std::string& ballId, int quantity, const std::string& where);

// Whose balls the screen shows.
struct BallCollectionLoadData {
    UserSummary userSummary;
    SocialUserInfo socialUserInfo;
};
inline constexpr Window<OrNone<BallCollectionLoadData>> ballCollectionScreen{
    "Blueprints/Screens/BallCollection/BallCollectionScreen"};

struct BallBioLoadData {
    std::shared_ptr<BallProgressionItem> ballProgressionItem;
    BallCollectionLoadData player;  // whose collection it is
    bool showBuyButton = false;
};
inline constexpr Window<BallBioLoadData> ballBioScreen{"Blueprints/Screens/BallCollection/BallBioScreen"};

// Released balls of the player's collection. One that is used up stays collected.
int collectedBalls(const UserSummary& userSummary);

}
