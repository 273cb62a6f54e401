#pragma once
#include <cstdint>

namespace engine {

// As written in a picture editor: sRGB, each part 0..1, not multiplied by alpha.
struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    static constexpr Color rgb(std::uint32_t hex, float alpha = 1) {
        return {float(hex >> 16 & 255) / 255, float(hex >> 8 & 255) / 255, float(hex & 255) / 255, alpha};
    }
    constexpr Color withAlpha(float alpha) const { return {r, g, b, alpha}; }
    friend constexpr bool operator==(const Color&, const Color&) = default;
};

constexpr Color lerp(const Color& a, const Color& b, float t) {
    t = t < 0 ? 0 : t > 1 ? 1 : t;
    return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t, a.a + (b.a - a.a) * t};
}

}
