/*
 * Draws a rarity as a row of four round marks, the first of them filled and the rest left as
 * rings. show() turns the rarity into a count and a colour and calls changed(); build() makes the
 * quads from those two values alone. The colour is the sign colour of paintOf(), so the dots match
 * other signs painted for the same rarity.
 */
#include "features/equipment/collection/RarityDots.h"

#include "engine/math/Palette.h"

namespace Game {

namespace {

const ComponentClass<RarityDots> rarityDotsClass("RarityDots");
constexpr int dots = 4;
constexpr float dotSize = 14, dotGap = 6, dotLine = 3;  // units

// The number of the enum is the count itself, held to 1..4: a 0 still fills one dot, and a 6 fills
// all four.
int dotsOf(CardType rarity) { return std::clamp(int(rarity), 1, dots); }

}

RarityPaint paintOf(CardType rarity) {
    switch (rarity) {
        case CardType::rare: return {Color::rgb(0xAFD3DE), Color::rgb(0xF3F5EC), Color::rgb(0x1F5A80)};
        case CardType::epic: return {Color::rgb(0xC9B3DC), Color::rgb(0xF5EFEE), Color::rgb(0x5E3A7C)};
        case CardType::pin: return {Color::rgb(0xF0CF85), Color::rgb(0xFCF3DE), Palette::darkBrass};
        default: return {Color::rgb(0xE6D8B6), Palette::cream, Palette::darkBrass};
    }
}

void RarityDots::describe(Fields<RarityDots>& f) {
    f.property("color", &Graphic::color, &Graphic::setColor);
    f.optional("catchesTouches", &Graphic::catchesTouches);
}

void RarityDots::show(CardType rarity) {
    full = dotsOf(rarity);
    tint = paintOf(rarity).sign;
    changed();
}

LayoutSize RarityDots::layoutSize(Element::Axis axis) {
    // Four dots and the three gaps between them: 4 * 14 + 3 * 6 = 74 units wide, and 14 high.
    const float size = axis == Element::X ? dots * dotSize + (dots - 1) * dotGap : dotSize;
    return {size, size, 0};
}

void RarityDots::build(QuadList& out) {
    const Rect box = element().rect();
    for (int i = 0; i < dots; ++i) {
        // Each dot starts 20 units after the last one, against the max.y edge of the box.
        const Vec2 corner(box.min.x + float(i) * (dotSize + dotGap), box.max.y - dotSize);
        const Rect dot{corner, corner + Vec2(dotSize)};
        if (i < full)
            out.addBox(Quad::Box, dot, dotSize / 2, tint);
        else
            out.addBox(Quad::Ring, dot, dotSize / 2, tint).shape.w = dotLine;
    }
}

}
