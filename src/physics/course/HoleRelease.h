#pragma once
#include <functional>
#include <string>

#include "engine/async/Promise.h"

namespace Game {

using namespace engine;

// The release of the content from which holes are loaded. What has begun is played to its end on the ground on which it
// began. A part of the world.
struct HoleRelease {
    int manifestId = 0;                              // of the hole that was chosen last; 0: the newest that is known
    std::function<Promise<>(int manifestId)> bring;  // set by the asset manager
};

// For the next hole that is loaded: a mode says which one it is, and from which release if something else decides that.
void chooseHole(const std::string& courseAssetName, int holeNumber, int manifestId = 0);

}
