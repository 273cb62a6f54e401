/*
 * Puts the school's unlock in front of course mastery, both for opening the screen and for its
 * badge.
 */
#include "features/equipment/mastery/MasteryNews.h"

#include "account/UserServiceApi.h"
#include "features/equipment/CourseMasteryLoadData.h"
#include "features/equipment/CourseMasteryUserData.h"
#include "features/leaderboards/QSchoolGate.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "models/User.h"
#include "ui/views/UIManager.h"

namespace Game {

void openCourseMastery() {
    if (passesSchool(QSchoolUnlock::CourseMastery)) openWindow(courseMasteryScreen, {});
}

bool hasMasteryNews() {
    const User& user = player();
    // Uses the silent check, since passesSchool can bring up a window. While locked, even waiting
    // claims give false.
    return isUnlockedBySchool(QSchoolUnlock::CourseMastery) &&
           (!user.clientSettings->hasViewedCourseMastery || user.courseMastery->getClaimableItems() > 0);
}

}
