#pragma once
#include "engine/picture/Scenery.h"

namespace Game {

// Pictures that all holes of a game share, drawn when the first one asks. They repeat without a seam, and are calm
// where they get small.
struct GrassTiles {
    engine::TexturePointer turf;    // 128 ft: tufts, patches, the unevenness of borders, clumps
    engine::TexturePointer blades;  // what only a near eye sees: blades of fairway, green and rough; and foliage
};
const GrassTiles& grassTiles(engine::Scenery& scenery);

}
