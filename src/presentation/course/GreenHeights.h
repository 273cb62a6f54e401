#pragma once
#include <cstdint>
#include <vector>

#include "presentation/course/HoleScene.h"

namespace Game {

// How high the ground lies in a square around the green. The heights are softened between the points of the hole's picture,
// and read at more places than that has: height lines on them have no corners. Made on any thread.
struct GreenHeights {
    explicit GreenHeights(const GroundPicture& picture);

    Vec4 square{0};                     // corner, 1 / side, points in a row
    std::vector<std::uint16_t> points;  // four half floats each, of which the first one is the height
};

}
