#pragma once
#include "SolidGround.h"

namespace Game::coursemaker {

using Polygon = std::vector<Vec2>;

struct Borders {
    Polygon outer, camera;
    std::vector<Polygon> hazards;  // where the ground that balls meet crosses the water's height

    Borders(const Survey& survey, const SolidGround& ground);
};

}
