/*
 * Turns written colours into Color values and back. readColor cuts off the share of opacity first,
 * then takes the rest as a hex number, through readHexColor, or as a name from the table. Whatever
 * does not fit entirely gives none, not a default colour.
 */
#include "engine/math/Palette.h"

#include "engine/text/PlainText.h"

namespace engine {

namespace {

using P = Palette;
struct NamedColor {
    std::string_view name;
    Color color;
};
// readColor knows only the names listed here, with exact case; a colour added to Palette needs its
// own row.
constexpr NamedColor palette[] = {
    {"ink", P::ink},
    {"pine", P::pine},
    {"turf", P::turf},
    {"turfStripe", P::turfStripe},
    {"mown", P::mown},
    {"mownStripe", P::mownStripe},
    {"litMown", P::litMown},
    {"litMownStripe", P::litMownStripe},
    {"cream", P::cream},
    {"paper", P::paper},
    {"sand", P::sand},
    {"stone", P::stone},
    {"stoneText", P::stoneText},
    {"moss", P::moss},
    {"dew", P::dew},
    {"brass", P::brass},
    {"lightBrass", P::lightBrass},
    {"darkBrass", P::darkBrass},
    {"flag", P::flag},
    {"hazard", P::hazard},
    {"pebble", P::pebble},
    {"sky", P::sky},
    {"heather", P::heather},
    {"white", Color::rgb(0xFFFFFF)},
    {"black", Color::rgb(0x000000)},
};

}

std::optional<Color> readColor(std::string_view text) {
    float alpha = 1;
    if (auto slash = text.find('/'); slash != text.npos) {
        const std::string_view share = text.substr(slash + 1);
        // With nothing after the slash, size() - 1 wraps round to npos, which substr accepts; the
        // check for '%' then refuses the text.
        const auto percent = readNumber<float>(share.substr(0, share.size() - 1));
        if (!percent || !share.ends_with('%') || *percent < 0 || *percent > 100) return {};
        alpha = *percent / 100;
        text = text.substr(0, slash);
    }
    if (text.starts_with('#')) {
        const auto color = readHexColor(text);
        // Seven characters means "#RRGGBB" alone: the short forms and those with their own opacity
        // are refused here, since opacity comes from the share.
        return color && text.size() == 7 ? std::optional(color->withAlpha(alpha)) : std::nullopt;
    }
    for (const NamedColor& named : palette)
        if (named.name == text) return named.color.withAlpha(alpha);
    return {};
}

std::optional<Color> readHexColor(std::string_view text) {
    if (!text.starts_with('#')) return {};
    std::string digits(text.substr(1));
    // Each digit stands for a pair: "F80" becomes "FF8800", and "FF" is then added as full
    // opacity.
    if (digits.size() == 3 || digits.size() == 4) {
        std::string doubled;
        for (char digit : digits) doubled += {digit, digit};
        digits = std::move(doubled);
    }
    if (digits.size() == 6) digits += "FF";
    const auto value = readNumber<std::uint32_t>(digits, 16);
    // Exactly eight digits fill the 32 bits: the lowest byte is the opacity, the upper three are
    // the colour.
    if (digits.size() != 8 || !value) return {};
    return Color::rgb(*value >> 8, float(*value & 255) / 255);
}

std::string hexText(const Color& color) {
    std::string text = "#";
    for (float part : {color.r, color.g, color.b}) {
        // Rounding, not cutting off, gives back the byte that Color::rgb divided by 255. Opacity
        // is left out, and parts must lie in 0..1, as higher bits are dropped.
        const int value = int(std::lround(part * 255));
        text += {"0123456789ABCDEF"[value >> 4 & 15], "0123456789ABCDEF"[value & 15]};
    }
    return text;
}

}
