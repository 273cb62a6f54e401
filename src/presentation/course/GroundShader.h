#pragma once
#include <string_view>

namespace Game {

// The ground of a hole: grass mown in steps that can be counted, sand, paths, rock and shore, laid over each other
// along their outlines. MIRROR leaves out what is below the water.
extern const std::string_view groundVertex, groundFragment;

// Draws the tile "turf", 128 ft wide, that the ground reads for every kind of unevenness at once.
extern const std::string_view turfVertex, turfFragment;

}
