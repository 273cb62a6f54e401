#pragma once
#include "presentation/course/GroundRenderer.h"
#include "presentation/course/LandmarkRenderer.h"
#include "presentation/course/PlantRenderer.h"

namespace Game {

// For drawing into a picture that knows no colours, but how far from the sun things are. What lies behind them is in
// their shade.
inline constexpr std::string_view sunDepthFragment = "out vec4 color; void main() { color = vec4(1.0); }";
inline constexpr engine::DrawState sunDepthState{.testsDepth = true, .writesDepth = true, .writesColor = false};

// Finds out once for a hole where its ground lies in the shade, and how much sky it sees: sun and trees stand still.
// The result becomes the ground's value "shade", a picture over the hole's square: red is the sun's share, green the
// sky's. Drawn in strips, one in each frame.
engine::Routine drawHoleShade(engine::Scenery& scenery, std::shared_ptr<const HoleScene> scene, GroundRenderer& ground,
                              PlantRenderer& plants, LandmarkRenderer& landmarks);

}
