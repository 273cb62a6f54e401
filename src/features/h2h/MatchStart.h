#pragma once
#include "models/CourseConfig.h"

namespace Game {

// A match of two begins on this tour: how the player stood before it. For analytics.
void tellMatchStart(const H2HConfigItem& tour);

}
