#pragma once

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

// The colours of the whole game, by the names under which blueprints, materials and shaders know them too.
struct Palette {
    static constexpr Color ink = Color::rgb(0x0F2F2A), pine = Color::rgb(0x17433A);
    static constexpr Color turf = Color::rgb(0x2C6B52), turfStripe = Color::rgb(0x2F7156);
    static constexpr Color mown = Color::rgb(0x2A7748), mownStripe = Color::rgb(0x388A58);
    static constexpr Color litMown = Color::rgb(0x8CC76F), litMownStripe = Color::rgb(0xA9DA8A);  // on dark ground
    static constexpr Color cream = Color::rgb(0xFBF4E3), paper = Color::rgb(0xFFFBF0), sand = Color::rgb(0xEBDDBD);
    static constexpr Color stone = Color::rgb(0xD8D2BE), stoneText = Color::rgb(0x46554F);  // what is disabled
    static constexpr Color moss = Color::rgb(0x4F6560), dew = Color::rgb(0xE3EBCF);
    static constexpr Color brass = Color::rgb(0xDDA63A), lightBrass = Color::rgb(0xF6D382),
                           darkBrass = Color::rgb(0x8A5E14);
    static constexpr Color flag = Color::rgb(0xCE3A14), hazard = Color::rgb(0x8E2347);
    static constexpr Color pebble = Color::rgb(0xC9B48A), sky = Color::rgb(0x2B6C94), heather = Color::rgb(0x7A4E9E);
};

// Colours as artists write them: a name of the palette ("brass"), a picture editor's number ("#4285F4"), either with a
// share of opacity ("ink/60%"). None for anything else.
std::optional<Color> readColor(std::string_view text);

// "#RRGGBB" or "#RGB", with opacity "#RRGGBBAA" or "#RGBA". None for anything else.
std::optional<Color> readHexColor(std::string_view text);
std::string hexText(const Color& color);  // "#4285F4"

}
