#include "engine/math/Palette.h"

#include <charconv>

namespace engine {

namespace {

struct NamedColor { std::string_view name; std::uint32_t value; };
constexpr NamedColor palette[] = {
    {"ink", 0x0F2F2A},   {"pine", 0x17433A},  {"turf", 0x2C6B52},   {"mown", 0x2A7748},  {"cream", 0xFBF4E3},
    {"paper", 0xFFFBF0}, {"sand", 0xEBDDBD},  {"stone", 0xD8D2BE},  {"moss", 0x4F6560},  {"dew", 0xE3EBCF},
    {"brass", 0xDDA63A}, {"flag", 0xCE3A14},  {"hazard", 0x8E2347}, {"white", 0xFFFFFF}, {"black", 0x000000},
};

template <class T>
bool readWhole(std::string_view text, T& value, auto... format) {
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, format...);
    return error == std::errc() && end == text.data() + text.size();
}

}

std::optional<Color> readColor(std::string_view text) {
    float alpha = 1;
    if (auto slash = text.find('/'); slash != text.npos) {
        std::string_view share = text.substr(slash + 1);
        if (!share.ends_with('%') || !readWhole(share.substr(0, share.size() - 1), alpha) || alpha < 0 || alpha > 100)
            return {};
        alpha /= 100;
        text = text.substr(0, slash);
    }
    if (text.starts_with('#')) {
        std::uint32_t value = 0;
        if (text.size() != 7 || !readWhole(text.substr(1), value, 16)) return {};
        return Color::rgb(value, alpha);
    }
    for (const NamedColor& named : palette)
        if (named.name == text) return Color::rgb(named.value, alpha);
    return {};
}

}
