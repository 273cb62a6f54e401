/*
 * Turns a box's settings into a stack of quads, laid down from back to front so that later ones
 * cover earlier ones. The shadow comes first, then the lower edge, the outline, the lit line and
 * the fill, with a dashed outline on top. A whole outline and the lit line are full boxes of which
 * only a rim stays in view, since `inner` shrinks before the fill goes over them.
 */
#include "engine/interface/Face.h"

#include "engine/math/Palette.h"

namespace engine {

namespace {

const ComponentClass<Face> faceClass("Face");

// The light comes from the upper left.
struct ShadowLook {
    float alpha, right, down, blur;
};
// Indexed by FaceShadow, so the entries keep the order none, card, modal, small.
constexpr ShadowLook shadowLooks[] = {{}, {0.24f, 8, 18, 30}, {0.42f, 18, 40, 72}, {0.28f, 4, 8, 14}};
constexpr float litLine = 3;

Rect moved(const Rect& box, float x, float y) { return {box.min + Vec2(x, y), box.max + Vec2(x, y)}; }

}

void Face::describe(Fields<Face>& f) {
    f.property("color", &Graphic::color, &Graphic::setColor);
    f.optional("corners", &Face::corners);
    f.optional("outline", &Face::outline);
    f.optional("outlineColor", &Face::outlineColor);
    f.optional("dash", &Face::dash);
    f.optional("lower", &Face::lower);
    f.optional("lowerColor", &Face::lowerColor);
    f.optional("stripes", &Face::stripes);
    f.optional("rays", &Face::rays);
    f.optional("fades", &Face::fades);
    f.optional("glows", &Face::glows);
    f.optional("secondColor", &Face::secondColor);
    f.optional("soft", &Face::soft);
    f.optional("shadow", &Face::shadow);
    f.optional("isLit", &Face::isLit);
    f.optional("isRing", &Face::isRing);
    f.optional("grow", &Face::grow);
    f.optional("catchesTouches", &Graphic::catchesTouches);
}

void Face::build(QuadList& out) {
    Rect box = element().rect();
    box = {box.min - Vec2(grow.left, grow.bottom), box.max + Vec2(grow.right, grow.top)};
    if (box.width() <= 0 || box.height() <= 0) return;

    if (shadow != FaceShadow::none) {
        const ShadowLook& look = shadowLooks[int(shadow)];
        Rect below = moved(box, look.right, -look.down);
        // The blur goes in twice: as room around the box, so that the soft edge is not cut off,
        // and as the width the shader blurs over.
        out.addBox(Quad::Shadow, below, corners, Palette::ink.withAlpha(look.alpha), look.blur).shape.w = look.blur;
    }
    if (lower > 0) {
        Rect edge = {box.min - Vec2(0, lower), box.max};
        out.addBox(Quad::Box, edge, corners, lowerColor.withAlpha(lowerColor.a * tint.a));
    }
    auto addRing = [&] {
        Quad& ring = out.addBox(Quad::Ring, box, corners, outlineColor);
        ring.shape.w = outline;
        // A dash of 10 gets a gap of 7, and the pattern repeats every 17 units.
        ring.extra = {dash, dash * 0.7f};
    };
    if (isRing) return addRing();
    Rect inner = box;
    float innerCorners = corners;
    if (outline > 0 && dash <= 0) {
        out.addBox(Quad::Box, box, corners, outlineColor.withAlpha(outlineColor.a * tint.a));
        inner = {box.min + Vec2(outline), box.max - Vec2(outline)};
        // Corners of 20 with an outline of 6 leave 14 inside, which keeps both curves around one
        // centre.
        innerCorners = std::max(0.0f, corners - outline);
    }
    if (isLit) {
        out.addBox(Quad::Box, inner, innerCorners, Color(1, 1, 1, tint.a));
        inner.max.y -= litLine;
        innerCorners = std::max(0.0f, innerCorners - litLine * 0.5f);
    }
    bool hasSecond = (stripes > 0 || fades || glows || rays > 0) && secondColor.a > 0;
    if (soft > 0) {
        out.addBox(Quad::Shadow, inner, innerCorners, tint, soft).shape.w = soft;
    } else if (tint.a > 0 || hasSecond) {
        Quad& fill = out.addBox(Quad::Box, inner, innerCorners, tint);
        fill.secondColor = packed(secondColor);
        // One quad has one style: stripes win over rays, rays over the fade, the fade over the
        // glow.
        if (stripes > 0)
            fill.style = Quad::Stripes, fill.extra = {stripes, stripeShift};
        else if (rays > 0)
            fill.style = Quad::Rays, fill.extra.x = float(rays);
        else if (fades)
            fill.style = Quad::Fade;
        else if (glows)
            fill.style = Quad::Glow;
    }
    // With dashes the outline took nothing off `inner`, so the fill shows through the gaps.
    if (outline > 0 && dash > 0) addRing();
}

}
