/*
 * Draws a mastery pin by loading the picture of its tier and setting the ring to a percentage out
 * of 100.
 */
#include "features/equipment/MasteryRing.h"

#include "assets/WebImage.h"
#include "features/equipment/CourseMasteryServiceApi.h"
#include "ui/widgets/ProgressBars.h"

namespace Game {

void showMasteryRing(WebImage& pin, RadialProgressBar& ring, CourseMasteryTier tier, int perCent) {
    pin.setResourceImageDefaultOnFail(CourseMasteryServiceApi::getMasteryPinPath(tier)).ifPossible();
    ring.UpdateProgress(float(perCent), 100, false);
}

}
