#pragma once
#include "models/GameDataVocabulary.h"

namespace Game {

class RadialProgressBar;
class WebImage;

// A mastery pin as all windows show it: its picture within a ring, which fills with what has been mastered.
void showMasteryRing(WebImage& pin, RadialProgressBar& ring, CourseMasteryTier tier, int perCent);

}
