#pragma once
#include "engine/picture/GraphicsDevice.h"

namespace Game {

// For drawing into a picture that knows no colours, but how far from the sun things are. What lies behind them is in
// their shade.
inline constexpr std::string_view sunDepthFragment = "out vec4 color; void main() { color = vec4(1.0); }";
inline constexpr engine::DrawState sunDepthState{.testsDepth = true, .writesDepth = true, .writesColor = false};

}
