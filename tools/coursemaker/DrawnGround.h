#pragma once
#include <cstdint>

#include "Survey.h"

namespace Game::coursemaker {

struct GroundPoint {
    Vec3 position, normal;
    Vec2 way;  // feet to the cup's end of the way, and beside it: the mowing follows these
};

struct GroundTile {
    Vec3 low, high;
    std::uint32_t first, count;  // of the corner list
};

// The ground as it is drawn: no more triangles than its shape needs, out to the horizon, sorted into tiles for culling.
struct DrawnGround {
    std::vector<GroundPoint> points;
    std::vector<std::uint32_t> corners;
    std::vector<GroundTile> tiles;

    explicit DrawnGround(const Survey& survey);
};

}
