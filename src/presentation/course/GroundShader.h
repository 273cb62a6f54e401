#pragma once
#include <string_view>

namespace Game {

// The ground of a hole: grass mown in steps that can be counted, sand, paths, rock and shore, laid over each other
// along their outlines. MIRROR leaves out what is below the water, NEAR adds the blades that
// only an eye near to them can tell apart.
extern const std::string_view groundVertex, groundFragment;

}
