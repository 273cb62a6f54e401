#pragma once
#include <algorithm>

namespace Game {

// How wide a picture is: 0 for upright ones, up to a tablet's; 1 from 4:3 on, where more is seen beside the hole than of
// it.
inline float wideness(float aspect) {
    constexpr float tablet = 3.0f / 4, wide = 4.0f / 3;
    return std::clamp((aspect - tablet) / (wide - tablet), 0.0f, 1.0f);
}

}
