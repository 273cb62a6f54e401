#pragma once
#include <algorithm>

#include "engine/picture/View.h"

namespace engine {

// Pixels in a unit of the interface's canvas, for what keeps its size on the screen: a picture is 1080 units wide, and
// one that is wider than 9:16 is 1920 high.
inline float pixelsInUnit(const View& view) { return std::min(float(view.width) / 1080, float(view.height) / 1920); }

}
