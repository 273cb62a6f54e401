#pragma once
#include "assets/AssetManager.h"

namespace Game {

// Lets courses come through the asset manager, and teaches it to build holes.
void connectCourses(Qorvane::AssetManager& manager);

}
