/*
 * Collects quads for graphics and tells the canvas when something they show has changed. A graphic
 * enters its element's list when created and leaves it when destroyed. Turning it on or off
 * changes the canvas' structure, while a new colour only passes through `changed`, which marks the
 * graphic old and reports it unless it is already listed.
 */
#include "engine/interface/Graphic.h"

#include "engine/interface/Canvas.h"
#include "engine/tween/MotionSetting.h"
#include "engine/world/World.h"

namespace engine {

std::uint32_t packed(const Color& color) {
    // Rounds to the nearest step: 0.5 gives 128, and values outside 0 to 1 are clamped first.
    auto byte = [](float part) { return std::uint32_t(std::clamp(part, 0.0f, 1.0f) * 255 + 0.5f); };
    return byte(color.r) | byte(color.g) << 8 | byte(color.b) << 16 | byte(color.a) << 24;
}

Quad& QuadList::add(Quad::Kind kind, const Rect& place, const Color& color, const TexturePointer& texture) {
    // Quads without a texture join the current part, and a part without one takes the first that
    // comes: box, picture A, glyph, picture B make a part of three with A and a part of one with
    // B.
    if (parts.empty() || (texture && parts.back().texture && parts.back().texture != texture))
        parts.push_back({texture, 0});
    if (texture) parts.back().texture = texture;
    ++parts.back().count;
    // The reference lasts only until the next quad is added, as the vector may move.
    Quad& quad = quads.emplace_back();
    quad.place = place;
    quad.color = quad.secondColor = packed(color);
    quad.kind = kind;
    return quad;
}

// `beyond` is the room around the box that the shader paints too: soft edges, and a point for smooth ones.
Quad& QuadList::addBox(Quad::Kind kind, const Rect& box, float corners, const Color& color, float beyond) {
    // A box of 100 by 40 with corners of 30 gets corners of 20, and with nothing beyond, its quad
    // measures 102 by 42.
    Vec2 half = box.size() * 0.5f, room = half + Vec2(beyond + 1);
    Quad& quad = add(kind, {box.center() - room, box.center() + room}, color);
    quad.uv = {-room, room};
    quad.shape = {half.x, half.y, std::min({corners, half.x, half.y}), 0};
    return quad;
}

Quad& QuadList::addGlyph(const GlyphAtlas::Place& glyph, Vec2 pen, float size, const Color& color) {
    const Vec2 corner = pen + glyph.topLeft * size, extent = glyph.size * size;
    Quad& quad = add(Quad::Glyph, {corner - Vec2(0, extent.y), corner + Vec2(extent.x, 0)}, color);
    quad.uv = {{glyph.from.x, glyph.to.y}, {glyph.to.x, glyph.from.y}};
    quad.shape.x = glyph.valuePerUv;
    return quad;
}

Graphic::~Graphic() {
    if (isAttached() && Element::of(node())) std::erase(element().graphics, this);
}

void Graphic::created() {
    auto& all = Element::on(node()).graphics;
    if (std::ranges::find(all, this) == all.end()) all.push_back(this);
}

void Graphic::enabled() {
    element().contentChanged();
    if (Canvas* canvas = element().canvas()) canvas->structureChanged();
}

void Graphic::disabled() {
    element().contentChanged();
    if (Canvas* canvas = element().canvas()) canvas->structureChanged();
}

void Graphic::changed() {
    // Set even when no report goes out, so that the change is still noted.
    isOld = true;
    if (isListed || !isActive()) return;
    if (Canvas* canvas = element().canvas()) canvas->graphicChanged(*this);
}

void Graphic::setColor(Color color) {
    if (std::exchange(tint, color) != color) changed();
}

void Graphic::setGreyed(bool isGreyed) {
    if (std::exchange(greyed, isGreyed) != isGreyed) changed();
}

void Graphic::fadeTo(float alpha, Seconds duration) {
    fade.kill();
    duration = node().world().part<MotionSetting>().ofFade(duration);
    fade = tween(this, tint.a, alpha, duration, [this](float value) { setAlpha(value); })
               .ease(Ease::outCubic)
               .onRealTime();
}

}
