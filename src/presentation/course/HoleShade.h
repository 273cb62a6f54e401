#pragma once
#include "presentation/course/GroundRenderer.h"
#include "presentation/course/LandmarkRenderer.h"
#include "presentation/course/PlantRenderer.h"

namespace Game {

// Sun and trees stand still: where the ground lies in the shade, and how much sky it sees, is found out once for a
// hole. It becomes the ground's value "shade", a picture over the hole's square: red is the sun's share, green the
// sky's. Drawn in strips, one in each frame.
engine::Routine drawHoleShade(engine::Scenery& scenery, std::shared_ptr<const HoleScene> scene, GroundRenderer& ground,
                              PlantRenderer& plants, LandmarkRenderer& landmarks);

}
