/*
 * Records which hole is to be loaded next, in the game settings, and from which release, in the
 * world's HoleRelease.
 */
#include "physics/course/HoleRelease.h"

#include "engine/world/World.h"
#include "physics/shots/GolfGameSettings.h"

namespace Game {

void chooseHole(const std::string& courseAssetName, int holeNumber, int manifestId) {
    auto& settings = *GolfGameSettings::instance();
    settings.currentCourseAssetName = courseAssetName;
    settings.currentHoleNumber = holeNumber;
    World::current().part<HoleRelease>().manifestId = manifestId;
}

}
