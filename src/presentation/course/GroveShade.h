#pragma once
#include <cstdint>
#include <vector>

#include "presentation/course/HoleScene.h"

namespace Game {

// How much larger groves are drawn than they were planted: so they close up to woods, where one would see single ones lie
// about from above.
constexpr float groveGrowth = 1.4f;

// The soft shade on the ground around groves, as a coarse picture of all the land: most of them stand further out than
// the fine one reaches, and seen from high above they would float without any. Made on any thread.
struct GroveShade {
    static constexpr int size = 512;  // points in a row

    explicit GroveShade(const HoleScene& scene);
    Vec4 square{0};                    // corner, 1 / side
    std::vector<std::uint8_t> points;  // what is taken of the sun; none without groves
};

}
