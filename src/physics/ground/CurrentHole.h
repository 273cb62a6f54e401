#pragma once
#include "physics/ground/BoundaryManager.h"

namespace Game {

// What balls and shots ask about the hole being played. A part of the world: the course manager fills it when a hole is
// ready and empties it when the hole goes.
struct CurrentHole {
    Ref<Object> hole;
    Ref<BoundaryManager> boundaryManager;
    std::vector<Vec3> pinPositions;
    Vec3 pinsCenter;
};

}
