#pragma once
#include "models/CourseConfig.h"

namespace Game {

// Tells analytics that a match of two begins on this tour, and how the player stood before it.
void tellMatchStart(const H2HConfigItem& tour);

}
