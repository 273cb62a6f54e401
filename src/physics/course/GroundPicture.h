#pragma once
#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Vector.h"

namespace Game {

// What the ground's shader and others ask at every place of a hole: the signed distance to each outline, negative
// inside, and the slope. Points lie in rows from the corner on, along x first.
struct GroundPicture {
    enum Layer { Fairway, Green, Bunker, Water, Tee, Path, SlopeX, SlopeZ, Height, layers };
    static constexpr float distanceUnit = 1 / 64.0f;  // feet; distances end at 160
    static constexpr float slopeUnit = 1 / 4096.0f;   // feet up for each foot along x or z
    static constexpr float heightUnit = 1 / 1024.0f;  // feet above the middle of the green; only around it

    int size = 0;                              // points in a row, and rows
    float cornerX = 0, cornerZ = 0, cell = 1;  // of the first point; feet between two points
    std::array<std::vector<std::int16_t>, layers> values;

    float at(Layer layer, int x, int z) const {
        return float(values[layer][std::size_t(z) * std::size_t(size) + std::size_t(x)]) *
               (layer < SlopeX   ? distanceUnit
                : layer < Height ? slopeUnit
                                 : heightUnit);
    }
    float at(Layer layer, engine::Vec2 place) const {  // of the nearest point
        auto point = [&](float from) { return std::clamp(int(std::lround(from / cell)), 0, size - 1); };
        return at(layer, point(place.x - cornerX), point(place.y - cornerZ));
    }
};

// A picture of 1024 x 1024 points takes some 1 MB packed, and 30 ms to unpack.
std::string pack(const GroundPicture& picture);
// Throws std::runtime_error when the data is damaged.
GroundPicture unpackGroundPicture(std::string_view packed);

}
