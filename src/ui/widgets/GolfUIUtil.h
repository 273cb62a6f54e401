#pragma once
#include "assets/WebImage.h"
#include "engine/blueprint/Blueprint.h"
#include "models/TournamentConfig.h"

namespace Game {

struct PinProgressionItem;

// What many golf screens do alike: pictures of balls and tournaments, and icons that fly to where they count.
namespace GolfUIUtil {

using IntLoomEvent = Event<int>;
using FloatLoomEvent = Event<float>;
inline constexpr std::string_view statPath = "Images/stat-icons/", ballStatPath = "Images/stat-icons/balls/",
                                  clubStatPath = "Images/stat-icons/clubs/";

std::string getBallImagePath(bool bypassAssetBundles, const std::string& ballId);
bool hasBallAssets(const std::string& ballId);  // whether its picture can be shown without a download
// Shows the default picture while the ball's is on its way, and when it cannot be had. Resolves with the picture's path
// in every case.
Promise<std::string> loadBallImageSetDefaultOnFail(const std::string& ballId, WebImage* webImage);
void showPinImage(const PinProgressionItem& pin, WebImage& image);  // its own, or that of its rarity

// Several copies of an icon fly from one place of the world to another and fade. They hang in the container, or else in
// the current view of the HUD. The promise resolves at the end, also when there was nothing to show.
void playAnimationAndDismiss(std::optional<Promise<>> animationPromise, SpritePointer imageSprite,
                             const BlueprintRef& animImageTemplate, Vec3 startPosition, Vec3 endPosition,
                             int numberOfIcons = 8, float fadeDurationScale = 1, Node* container = nullptr);

// ".../logo.png" in another variant: ".../logo_wide.png". None for a tournament without a picture.
std::optional<std::string> getTournamentImage(const TournamentConfigItem* config, const std::string& imageSuffix);

}

}
