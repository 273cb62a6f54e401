#pragma once
#include "models/UserSummary.h"
#include "ui/views/Window.h"

namespace Game {

// Whatever is missing is asked for; with nothing at all the screen shows this player's own progress.
struct CourseMasteryLoadData {
    std::optional<UserSummary> userSummary;
    std::optional<SocialUserInfo> socialUserInfo;
    std::string userId;
    std::optional<UserCourseMasterySummary> courseMasterySummary;  // needed for anybody else
};
inline constexpr Window<OrNone<CourseMasteryLoadData>> courseMasteryScreen{
    "Blueprints/Screens/PinsMastery/CourseMasteryScreen"};

}
