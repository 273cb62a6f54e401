#pragma once
#include "presentation/course/GroundRenderer.h"
#include "presentation/course/PlantRenderer.h"

namespace Game {

// Sun and trees stand still: where the ground lies in the shade, and how much sky it sees, is found out once for a hole.
// One picture over the hole's square: red is the sun's share, green the sky's. `size` is its width in points; twice that is
// used on the way.
engine::TexturePointer makeHoleShade(engine::Scenery& scenery, const HoleScene& scene, GroundRenderer& ground,
                                     PlantRenderer& plants, int size = 2048);

}
