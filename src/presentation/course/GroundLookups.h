#pragma once
#include <cstdint>
#include <vector>

#include "engine/picture/Scenery.h"
#include "presentation/course/HoleScene.h"

// What the shader of the ground looks up beside the hole's own picture.
namespace Game {

// Pictures that all holes of a game share, drawn when the first one asks. They repeat without a seam, and are calm
// where they get small.
struct GrassTiles {
    engine::TexturePointer turf;    // 128 ft: tufts, patches, the unevenness of borders, clumps
    engine::TexturePointer blades;  // what only a near eye sees: blades of fairway, green and rough; and foliage
};
const GrassTiles& grassTiles(engine::Scenery& scenery);

// How high the ground lies in a square around the green, in feet above its middle. The heights are softened between the
// points of the hole's picture, and read at more places than that has: height lines on them have no corners. Made on any
// thread.
struct GreenHeights {
    explicit GreenHeights(const GroundPicture& picture);

    Vec4 square{0};                     // corner, 1 / side, points in a row
    std::vector<std::uint16_t> points;  // four half floats each, the first one is the height; none where all is flat
};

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
