/*
 * Draws the pin with its ring, and ties the course mastery screen to the golf school's unlock, for
 * opening it as well as for announcing news.
 */
#include "features/equipment/MasteryWindows.h"

#include "account/UserServiceApi.h"
#include "assets/WebImage.h"
#include "features/equipment/CourseMasteryServiceApi.h"
#include "features/equipment/CourseMasteryUserData.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "models/User.h"
#include "ui/views/UIManager.h"
#include "ui/widgets/ProgressBars.h"

namespace Game {

void showMasteryRing(WebImage& pin, RadialProgressBar& ring, CourseMasteryTier tier, int perCent) {
    pin.setResourceImageDefaultOnFail(CourseMasteryServiceApi::getMasteryPinPath(tier));
    ring.UpdateProgress(float(perCent), 100, false);
}

void openCourseMastery() {
    if (passesSchool(QSchoolUnlock::CourseMastery)) openWindow(courseMasteryScreen, {});
}

// The lock is tested first, so a locked player gets no news even with items to claim.
bool hasMasteryNews() {
    const User& user = player();
    return isUnlockedBySchool(QSchoolUnlock::CourseMastery) &&
           (!user.clientSettings->hasViewedCourseMastery || user.courseMastery->getClaimableItems() > 0);
}

}
