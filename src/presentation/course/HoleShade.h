#pragma once
#include "presentation/course/GroundRenderer.h"
#include "presentation/course/LandmarkRenderer.h"
#include "presentation/course/PlantRenderer.h"

namespace Game {

// Finds out once for a hole where its ground lies in the shade, and how much sky it sees: sun and trees stand still.
// The result becomes the ground's value "shade", a picture over the hole's square: red is the sun's share, green the
// sky's. Drawn in strips, one in each frame.
engine::Routine drawHoleShade(engine::Scenery& scenery, std::shared_ptr<const HoleScene> scene, GroundRenderer& ground,
                              PlantRenderer& plants, LandmarkRenderer& landmarks);

}
