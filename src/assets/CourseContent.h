#pragma once
#include "assets/AssetManager.h"

namespace Game {

// Lets courses come through the asset manager. The shapes of a hole that nobody waits for are built beside the frames.
void connectCourses(AssetManager& manager);
}
