#pragma once

namespace Game {

// The hands of a player: they let go beside the needle's middle.
struct Fingers {
    const char* name;
    float lateBy;  // seconds, the standard deviation
};
inline constexpr Fingers allFingers[] = {{"good", 0.025f}, {"average", 0.045f}, {"poor", 0.08f}};

}
