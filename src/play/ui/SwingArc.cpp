/*
 * Draws the band of the swing's arc as four layers laid over each other, from the rounded rim to
 * the narrow straight zone. setZones changes the two inner zones, and build hands each angle to
 * addBand, which makes a ring of it.
 */
#include "play/ui/SwingArc.h"

#include "engine/math/Functions.h"
#include "engine/math/Palette.h"

namespace Game {

static const ComponentClass<SwingArc> swingArcClass("SwingArc");

static constexpr float border = 13;

void SwingArc::describe(Fields<SwingArc>& f) {
    f.optional("radius", &SwingArc::radius);
    f.optional("width", &SwingArc::width);
    f.optional("widest", &SwingArc::widest);
    f.optional("catchesTouches", &Graphic::catchesTouches);
}

void SwingArc::setZones(float newStraight, float newGood) {
    if (straight == newStraight && good == newGood) return;
    straight = newStraight, good = newGood;
    changed();
}

void SwingArc::build(QuadList& out) {
    // The rim takes 13 units on each side, so a width of 72 leaves 46 for the zones.
    const float inner = width - 2 * border;
    addBand(out, widest, width, Palette::pine, Ends::Round);
    addBand(out, widest, inner, Palette::moss, Ends::Round);
    addBand(out, good, inner, Palette::litMownStripe, Ends::Cut);
    addBand(out, straight, inner, Palette::paper, Ends::Cut);
}

// Draws a ring with a single dash. The shader puts the dash at the bottom of the ring, so the ring is
// turned upside down.
void SwingArc::addBand(QuadList& out, float angle, float thickness, const Color& color, Ends ends) const {
    const float outer = radius + thickness / 2, turn = angle * degrees, around = 2 * pi * radius,
                aside = radius * sine(turn), high = radius * cosine(turn);
    const Rect part{{-aside - thickness, high - thickness}, {aside + thickness, outer + 1}};
    Quad& ring = out.add(Quad::Ring, part, color);
    ring.uv = {-part.min, -part.max};
    ring.shape = {outer, outer, outer, thickness};
    // Dash and gap add up to the whole circumference, so the dash appears once. With radius 350
    // and 50 degrees they are about 611 and 1588 units.
    ring.extra = {2 * turn * radius, around - 2 * turn * radius};
    if (ends == Ends::Cut) return;
    // A box whose corner radius is half its side is a disc, and one at each end rounds the band.
    for (float side : {-aside, aside}) {
        const Vec2 middle(side, high), half(thickness / 2);
        out.addBox(Quad::Box, {middle - half, middle + half}, thickness / 2, color);
    }
}

}
