#pragma once
#include "assets/WebImage.h"
#include "engine/blueprint/Blueprint.h"
#include "models/TournamentConfig.h"

namespace Game {

struct PinProgressionItem;

// Helpers that many golf screens need: pictures of balls and tournaments, and icons that fly to the place where they
// are counted.
namespace GolfUIUtil {

using IntLoomEvent = Event<int>;
using FloatLoomEvent = Event<float>;
inline constexpr std::string_view statPath = "Images/stat-icons/", ballStatPath = "Images/stat-icons/balls/",
                                  clubStatPath = "Images/stat-icons/clubs/";

std::string getBallImagePath(bool bypassAssetBundles, const std::string& ballId);
bool hasBallAssets(const std::string& ballId);  // true if its picture can be shown without a download
// Shows the default picture while the ball's own is loading, and when it cannot be had. Always resolves, with the path
// of the picture.
Promise<std::string> loadBallImageSetDefaultOnFail(const std::string& ballId, WebImage* webImage);
void showPinImage(const PinProgressionItem& pin, WebImage& image);  // the pin's own picture, or that of its rarity

// Copies of an icon fly from one place in the world to another and fade. Their parent is the container, or else the
// current view of the HUD. The promise resolves at the end, even if there was nothing to show.
void playAnimationAndDismiss(std::optional<Promise<>> animationPromise, SpritePointer imageSprite,
                             const BlueprintRef& animImageTemplate, Vec3 startPosition, Vec3 endPosition,
                             int numberOfIcons = 8, float fadeDurationScale = 1, Node* container = nullptr);

// The address of another variant of the tournament's picture: ".../logo_wide.png" for ".../logo.png". None for a
// tournament without a picture.
std::optional<std::string> getTournamentImage(const TournamentConfigItem* config, const std::string& imageSuffix);

}

}
