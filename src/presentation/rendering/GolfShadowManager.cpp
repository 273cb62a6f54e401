/*
 * Switches the flag's shade on and off by the flag's height on the screen. The manager enters
 * itself in the course's parts; initializeForHole() finds the shade and turns it off, until
 * update() measures a flag that is tall enough.
 */
#include "presentation/rendering/GolfShadowManager.h"

#include "physics/course/CourseManager.h"
#include "presentation/effects/Flag.h"

namespace Game {

static const ComponentClass<GolfShadowManager> golfShadowManager("GolfShadowManager");

void GolfShadowManager::created() {
    SceneBehaviourSingleton::created();
    CourseParts::current().shadows = this;
}

void GolfShadowManager::initializeForHole() {
    auto* courses = CourseManager::instance();
    if (!enableRealtimeShadow || !courses || !courses->flag) return;
    flagShade = courses->flag->findBelow<Shade>(Inactive::Include);
    if (flagShade) flagShade->setEnabled(false);
}

void GolfShadowManager::setEnableRealtimeShadow(bool isOn) {
    enableRealtimeShadow = isOn;
    // While shadows were off, initializeForHole() left without a search, so it is made up for
    // here.
    if (isOn && !flagShade) initializeForHole();
    if (flagShade) flagShade->setEnabled(isOn && isFlagLarge);
}

void GolfShadowManager::update() {
    if (!flagShade || !enableRealtimeShadow) return;
    const Flag* flag = Flag::current();
    // No flag counts as a small one.
    isFlagLarge = flag && flag->getFlagHeightInPixels() > shadowTransitionFlagHeightInPixels;
    flagShade->setEnabled(isFlagLarge);
}

}
