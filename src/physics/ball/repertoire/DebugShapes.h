#pragma once
#include <vector>

#include "engine/math/Palette.h"
#include "engine/math/Vector.h"

namespace Game {

using namespace engine;

// Outlines that the debug tools want to see. The class that draws them decides for how long.
struct DebugShapes {
    struct Line {
        Vec3 from, to;
        Color color;
    };
    // Of wire.
    struct Sphere {
        Vec3 centre;
        float radius;
        Color color;
    };
    std::vector<Line> lines;
    std::vector<Sphere> spheres;
};

}
