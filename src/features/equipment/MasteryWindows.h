#pragma once
#include "models/GameDataVocabulary.h"
#include "models/UserSummary.h"
#include "ui/views/Window.h"

namespace Game {

class RadialProgressBar;
class WebImage;

// Whatever is missing is asked for; with nothing at all the screen shows this player's own progress.
struct CourseMasteryLoadData {
    std::optional<UserSummary> userSummary;
    std::optional<SocialUserInfo> socialUserInfo;
    std::string userId;
    std::optional<UserCourseMasterySummary> courseMasterySummary;  // needed for anybody else
};
inline constexpr Window<OrNone<CourseMasteryLoadData>> courseMasteryScreen{
    "Blueprints/Screens/PinsMastery/CourseMasteryScreen"};

// Somebody's mastery pin, and what it is good for.
struct CourseMasteryPinInfoLoadData {
    CourseMasteryTier masteryPinTier{};
    int percentageCompleted = 0;           // of all course points
    std::optional<int> masteryPinCount{};  // the player's own; none for anybody else's
    bool hideChargesRow = false;
};
inline constexpr Window<CourseMasteryPinInfoLoadData> courseMasteryPinInfoModal{
    "Blueprints/Modals/CourseMastery/CourseMasteryPinModal"};

// A mastery pin as all windows show it: its picture within a ring, which fills with what has been mastered.
void showMasteryRing(WebImage& pin, RadialProgressBar& ring, CourseMasteryTier tier, int perCent);

// For each button that leads to the player's own courses.
void openCourseMastery();  // or the window that says when it opens
bool hasMasteryNews();     // the player has never been there, or can claim something

}
