#pragma once
#include <cstdint>
#include <vector>

namespace engine {

// A grey glyph turned into distances to its edge, from which a shader draws it sharp at any size, with outline and
// shadow. The result has `spread` points more on each side. 128 is the edge; the value grows inwards, 127 / spread a
// point.
struct DistanceField {
    int width = 0, height = 0;
    std::vector<std::uint8_t> values;
};

DistanceField distanceField(const std::uint8_t* grey, int width, int height, int stride, int spread);

}
