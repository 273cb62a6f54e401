#pragma once
#include <string_view>

namespace Game {

// The ground of a hole: grass mown in steps that can be counted, sand, paths, rock and shore, laid over each other
// along their outlines. What a tile has none of would cost time all the same, so each kind of tile has its own shader:
// OUTER has woods, straw and rock, MOWN adds fairway, tee and green, LAID paths, sand and rock. NEAR adds the blades that
// only an eye near to them can tell apart, MIRROR leaves out what is below the water.
extern const std::string_view groundVertex, groundFragment;

}
