/*
 * Lays out a tree of elements, turns their graphics into one array of quads and draws it with as
 * little new work as it can. Changes are collected between frames; prepare() then refills graphics
 * in their places, moves elements, or builds the whole structure anew when places, clips or
 * batches no longer fit. Along the way place() records which vertices changed and which area was
 * damaged. From these draw() decides what to upload and whether to paint directly, keep a picture,
 * or mend the kept one.
 */
#include "engine/interface/Canvas.h"

#include "engine/blueprint/States.h"
#include "engine/device/Device.h"
#include "engine/interface/CanvasPainter.h"
#include "engine/interface/Canvases.h"
#include "engine/interface/Group.h"
#include "engine/interface/Pictures.h"
#include "engine/interface/PointerInput.h"
#include "engine/text/GlyphAtlas.h"
#include "engine/world/World.h"

namespace engine {

namespace {

const ComponentClass<Canvas> canvasClass("Canvas");
// Stands in the clip byte of a vertex for no clip at all.
constexpr int noClip = 255;
constexpr float greatChange = 0.35f;  // of the canvas; from here on it is drawn anew rather than mended
constexpr int stillFrames = 2;        // without a great change, before the canvas is kept as a picture
// Its corners are the wrong way round on purpose: joined with another rectangle by min and max it
// yields that one, and include() passes over it.
constexpr Rect nothing{Vec2(1e30f), Vec2(-1e30f)};

void include(Rect& all, const Rect& more) {
    if (more.min.x <= more.max.x) all = {glm::min(all.min, more.min), glm::max(all.max, more.max)};
}
Rect overlap(const Rect& a, const Rect& b) { return {glm::max(a.min, b.min), glm::min(a.max, b.max)}; }

}

void Canvas::describe(Fields<Canvas>& f) { f.optional("order", &Canvas::order); }

// A component of a class derived from Canvas does not count, as the type must match exactly. Null
// when there is none.
Canvas* Canvas::on(const Node& node) {
    // Asked often, and of roots only: their canvas stands at the front.
    for (auto& part : node.components())
        if (typeid(*part) == typeid(Canvas)) return static_cast<Canvas*>(part.get());
    return nullptr;
}

void Canvas::created() {
    Element::on(node());
    node().world().part<Canvases>().all.push_back(this);
    node().world().part<PointerInput>();  // listens from now on
    Device::Screen screen = node().world().settings().device->screen();
    fit({screen.width, screen.height});
}

void Canvas::destroyed() { std::erase(node().world().part<Canvases>().all, this); }

// A tall screen keeps the width and gains height: one twice as high as wide gets twice the width
// as its height. A wide one keeps leastHeight and gains width up to mostWidth, beyond which the
// canvas is narrower than the screen. Without pixels it falls back on the basic size.
Vec2 Canvas::sizeFor(float pixelWidth, float pixelHeight) {
    if (pixelWidth <= 0 || pixelHeight <= 0) return {width, leastHeight};
    float shape = pixelWidth / pixelHeight;
    if (shape <= width / leastHeight) return {width, width / shape};
    return {std::min(leastHeight * shape, mostWidth), leastHeight};
}

// Comes with every draw, so the same size must return at once; otherwise the structure would be
// built anew each frame.
void Canvas::fit(Vec2 pixels) {
    if (pixelSize == pixels) return;
    pixelSize = pixels;
    Vec2 units = sizeFor(pixels.x, pixels.y);
    element().setAnchors(Vec2(0.5f), Vec2(0.5f));
    element().setSizeDelta(units);
    structureChanged();
    // From two thirds of its height in width on, blueprints may look another way.
    if (pixels.x > 0 && pixels.y > 0) node().world().part<ScreenShape>().set(pixels.x * 3 > pixels.y * 2);
}

// Taken from the height, since the width of the canvas may stop at mostWidth and then no longer
// matches the screen.
float Canvas::pixelsPerUnit() const { return pixelSize.y / size().y; }
// Pixels count from the top left downwards, units upwards, so y changes its sign: on a screen of
// 1000 by 2000, pixel (0, 0) lies 500 pixels left of and 1000 above the middle. toPixels() is the
// inverse.
Vec2 Canvas::fromPixels(Vec2 pixels) const {
    Vec2 middle = element().worldRect().center();
    return middle + Vec2(pixels.x - pixelSize.x / 2, pixelSize.y / 2 - pixels.y) / pixelsPerUnit();
}
Vec2 Canvas::toPixels(Vec2 units) const {
    Vec2 way = (units - element().worldRect().center()) * pixelsPerUnit();
    return {pixelSize.x / 2 + way.x, pixelSize.y / 2 - way.y};
}

// One bit for each axis. The root alone is asked, so work further down counts once it is marked
// there.
bool Canvas::isArranged() const {
    constexpr int bothAxes = 3;
    const Element& root = element();
    return !((root.unmeasured | root.unarranged) & bothAxes);
}

void Canvas::layOutNow() {
    if (World& world = node().world(); !world.part<Graphics>().hasDevice()) {  // nobody draws, and the screen may turn
        const Device::Screen screen = world.settings().device->screen();
        fit({screen.width, screen.height});
    }
    Element& root = element();
    constexpr int mostRounds = 4;  // texts may ask for more room once they know their width
    for (int round = 0; round < mostRounds && !isArranged(); ++round) {
        layingOut = true;
        // The order matters: widths are handed out before heights are measured, because the height
        // of a wrapped text depends on its width. Should four rounds not suffice, isArranged()
        // stays false and the next call goes on.
        for (auto axis : {Element::X, Element::Y}) {
            root.measure(axis);
            root.arrange(axis);
        }
        layingOut = false;
    }
}

void Canvas::graphicChanged(Graphic& graphic) {
    // The flag keeps a graphic from being listed twice; refillChanged() lowers it again.
    if (std::exchange(graphic.isListed, true)) return;
    // Sweeping just when the list is full keeps the cost per change small. If 5 are left, room is
    // made for 26.
    if (changedGraphics.size() == changedGraphics.capacity()) {  // where nobody draws, those that are gone add up
        std::erase_if(changedGraphics, [](const Ref<Graphic>& changed) { return !changed; });
        changedGraphics.reserve(changedGraphics.size() * 2 + 16);
    }
    changedGraphics.push_back(&graphic);
}

// Nothing to note before a full build, which walks the whole tree anyway, nor for an element no
// walk has reached yet.
void Canvas::elementMoved(Element& element) {
    if (!isStructureOld && element.isDrawn) movedElements.push_back(&element);
}

bool Canvas::isResting() const {
    return !isStructureOld && changedGraphics.empty() && movedElements.empty() && isArranged();
}

// --- building

void Canvas::prepare() {
    layOutNow();
    drawn.rebuilt = 0;
    GlyphAtlas& glyphs = node().world().part<GlyphAtlas>();
    // Building texts can change the glyph atlas, which shows in its generation, and quads built
    // earlier then point to the wrong places. So there is a second attempt; if the atlas changes
    // again, isStructureOld stays set and the next call starts with a full build.
    for (int attempt = 0; attempt < 2; ++attempt) {
        drawn.wasStructure = isStructureOld;
        // A refill that does not fit sets isStructureOld, so both questions after it must be asked
        // in this order.
        refillChanged();
        if (!isStructureOld) placeMoved();
        if (isStructureOld) buildAll();
        if (glyphGeneration == glyphs.generation()) break;
        // The glyphs have all moved: every text is built again.
        glyphGeneration = glyphs.generation();
        // Inactive ones as well, or they would come back later with the old places of their
        // glyphs.
        for (Graphic* graphic : node().findAllBelow<Graphic>(Inactive::Include)) graphic->isOld = true;
        isStructureOld = true;
    }
    drawn.quads = quadCount;
}

void Canvas::refillChanged() {
    // The list is emptied first, so that a graphic changing while others are built enters a new
    // one. Those passed over here stay old, and append() rebuilds them when they get a place.
    for (auto& graphic : std::exchange(changedGraphics, {})) {
        if (!graphic) continue;
        graphic->isListed = false;
        if (isStructureOld || !graphic->isActive() || graphic->firstQuad < 0) continue;
        if (refill(*graphic))
            place(*graphic);
        else
            isStructureOld = true;
    }
}

void Canvas::placeMoved() {
    for (auto& element : std::exchange(movedElements, {})) {
        if (!element || !element->isActive()) continue;
        const Element* above = element->parent();
        // Starts from the opacity and clip the parent kept from the last walk, so nothing above
        // has to be walked again.
        walk(*element, above ? above->shownAlpha : 1, above ? above->innerClip : -1, Quads::StayInPlace);
    }
}

void Canvas::buildAll() {
    // Lowered before the walk, so that if it is raised again on the way, it still stands
    // afterwards.
    isStructureOld = false;
    movedElements.clear();
    batches.clear();
    clips.clear();
    shown.clear();
    quadCount = 0;
    isAllNew = true;
    walk(element(), 1, -1, Quads::GetPlaces);
}

// An element's graphics come before its children, which are thus painted over them. Its mask cuts
// the children but not its own graphics: those use clip, the children innerClip. Opacities
// multiply, so 0.5 inside 0.5 gives 0.25, or 0.5 if the inner one ignores its parents. With
// StayInPlace the numbers of quads and clips remain, and just their contents are computed again.
void Canvas::walk(Element& element, float alpha, int clip, Quads quads) {
    const bool isNew = quads == Quads::GetPlaces;
    if (element.opacity && element.opacity->isActive())
        alpha = element.opacity->alpha() * (element.opacity->ignoresParentGroups ? 1 : alpha);
    element.shownAlpha = alpha;
    element.isDrawn = true;
    if (isNew) element.clip = element.innerClip = clip;
    if (element.mask && element.mask->isActive()) {
        if (isNew) {
            element.innerClip = int(clips.size());
            clips.emplace_back();
        }
        clips[std::size_t(element.innerClip)] = clipInside(element, clip);
    }
    for (Graphic* graphic : element.graphics) {
        // Set before the question of activity, so that an inactive graphic holds no place and
        // place() leaves it alone.
        if (isNew) graphic->firstQuad = -1;
        if (!graphic->isActive()) continue;
        if (isNew) append(*graphic, element.clip);
        place(*graphic);
    }
    element.eachChild([&](Element& child) { walk(child, alpha, element.innerClip, quads); });
}

// What is seen through an element's mask, which itself is seen through the clip around it.
CanvasClip Canvas::clipInside(const Element& element, int around) const {
    const Rect screen{fromPixels({0, pixelSize.y}), fromPixels({pixelSize.x, 0})};  // a canvas may be narrower
    const CanvasClip above = around >= 0 ? clips[std::size_t(around)] : CanvasClip{screen, screen};
    const Edges margin = element.mask->margin;
    const Rect whole = element.worldRect();
    const Rect inner{whole.min + Vec2(margin.left, margin.bottom), whole.max - Vec2(margin.right, margin.top)};
    // One window of a clip may be round: in a card, that of the card rather than that of the list inside it.
    const bool isStraight = element.mask->corners() <= 0 && above.corners > 0;
    // Corners belong to the inner window. A straight mask inside a round one therefore narrows the
    // outer window and leaves the round one as it is; otherwise both windows so far merge into the
    // outer, as plain rectangles, and the mask becomes the inner.
    CanvasClip clip = isStraight ? CanvasClip{overlap(above.outer, inner), above.inner, above.corners}
                                 : CanvasClip{overlap(above.outer, above.inner), inner, element.mask->corners()};
    const Mask::Fade& fade = element.mask->fade();
    clip.fade = above.fade;
    // A fade of its own replaces the one around it; the two are not combined. With the lower edge
    // at 100, a length of 20 and below at 5, its lower bound is 85.
    if (fade.length > 0)
        clip.fade = {inner.min.y - fade.length + fade.below, inner.max.y + fade.length - fade.above, fade.length};
    return clip;
}

// Gives a graphic its place behind all others.
void Canvas::append(Graphic& graphic, int clip) {
    if (graphic.isOld) rebuild(graphic);
    const int count = int(graphic.content.quads.size());
    // 5 quads get room for 8, but 8 get no spare. An empty graphic gets none, so its first quad
    // later leads to a full build.
    graphic.room = count == 1 ? 1 : (count + 3) / 4 * 4;  // a text may grow by a letter or two in its place
    graphic.firstQuad = quadCount;
    quadCount += graphic.room;
    if (vertices.size() < std::size_t(quadCount) * 4) vertices.resize(std::size_t(quadCount) * 5);  // and some to spare
    shown.push_back(&graphic);
    // The batch carries the group of clips, the vertices the number within it, which write() takes
    // as the remainder of the same division.
    startBatches(graphic, clip < 0 ? -1 : clip / CanvasPainter::clipsAtOnce);
}

void Canvas::rebuild(Graphic& graphic) {
    graphic.isOld = false;
    graphic.content.clear();
    graphic.build(graphic.content);
    ++drawn.rebuilt;
}

// Batches cover the quads without gaps and in painting order, so a graphic can join the last batch
// but no earlier one. A missing texture or clip group goes with whatever is there, and a batch
// without one adopts the first that comes.
void Canvas::startBatches(const Graphic& graphic, int clipGroup) {
    int first = graphic.firstQuad, end = first + graphic.room;
    if (first == end) return;
    auto join = [&](const TexturePointer& texture, int count) {
        CanvasBatch* last = batches.empty() ? nullptr : &batches.back();
        bool sameClips = last && (last->clipGroup == clipGroup || clipGroup < 0 || last->clipGroup < 0);
        if (!last || !sameClips || (texture && last->texture && last->texture != texture)) {
            batches.push_back({texture, clipGroup, first, 0});
            last = &batches.back();
        }
        if (texture) last->texture = texture;
        if (clipGroup >= 0) last->clipGroup = clipGroup;
        last->count += count;
        first += count;
    };
    for (auto& part : graphic.content.parts) join(part.texture, part.count);
    // The spare room belongs to the batch too, or the quads that follow would be counted from the
    // wrong place.
    if (first < end) join(nullptr, end - first);
}

// False when it does not fit into its place any more.
bool Canvas::refill(Graphic& graphic) {
    if (!graphic.isOld) return true;
    // Taken out before rebuild() clears the content, for the comparison below.
    const std::vector<QuadList::Part> before = std::move(graphic.content.parts);
    rebuild(graphic);
    auto textureOf = [](const std::vector<QuadList::Part>& parts) {
        return parts.empty() ? nullptr : parts.back().texture;
    };
    auto& parts = graphic.content.parts;
    // The batches stay as they are, so the graphic must fit its room, have at most one part before
    // and after, and keep its texture. A single part without a texture goes with whatever its
    // batch has.
    return int(graphic.content.quads.size()) <= graphic.room && parts.size() <= 1 && before.size() <= 1 &&
           (textureOf(parts) == textureOf(before) || (!parts.empty() && !textureOf(parts)));
}

void Canvas::place(Graphic& graphic) {
    const Element& element = graphic.element();
    int at = graphic.firstQuad, end = at + graphic.room;
    if (at < 0) return;
    changedFrom = std::min(changedFrom, at), changedTo = std::max(changedTo, end);
    Rect seen = nothing;
    // At this opacity even a full alpha of 255 comes to about half a step, so nothing is written
    // and the whole place is cleared below.
    if (element.shownAlpha > 0.002f)
        for (auto& quad : graphic.content.quads) write(element, quad, at++, graphic.greyed ? Quad::greyed : 0, seen);
    // Where it was seen before is damaged as well, or a moved graphic would leave its old image in
    // the kept picture.
    include(damage, graphic.seen);
    include(damage, seen);
    graphic.seen = seen;
    // Zeroed quads have no area, so letters left over from a longer text vanish.
    if (at < end)
        std::memset(static_cast<void*>(&vertices[std::size_t(at) * 4]), 0,
                    std::size_t(end - at) * 4 * sizeof(CanvasVertex));
}

void Canvas::write(const Element& element, const Quad& quad, int at, std::uint8_t extraStyle, Rect& seenQuads) {
    const Mat4& matrix = element.node().worldMatrix();
    Vec2 x(matrix[0]), y(matrix[1]), origin(matrix[3]);
    const Vec2 &a = quad.place.min, &b = quad.place.max, &u = quad.uv.min, &v = quad.uv.max;
    CanvasVertex* corner = &vertices[std::size_t(at) * 4];
    corner[0].position = origin + x * a.x + y * a.y, corner[0].uv = u;
    corner[1].position = origin + x * b.x + y * a.y, corner[1].uv = {v.x, u.y};
    corner[2].position = origin + x * b.x + y * b.y, corner[2].uv = v;
    corner[3].position = origin + x * a.x + y * b.y, corner[3].uv = {u.x, v.y};

    const Rect& seen = element.clip >= 0 ? clips[std::size_t(element.clip)].outer : this->element().worldRect();
    // The bounds come from all four corners, since the element may be turned.
    Vec2 low =
        glm::min(glm::min(corner[0].position, corner[1].position), glm::min(corner[2].position, corner[3].position));
    Vec2 high =
        glm::max(glm::max(corner[0].position, corner[1].position), glm::max(corner[2].position, corner[3].position));
    if (low.x > seen.max.x || low.y > seen.max.y || high.x < seen.min.x || high.y < seen.min.y) {
        for (int i = 0; i < 4; ++i) corner[i].position = origin;  // out of sight: no area, no cost
        return;
    }
    // A screen may be wider than its canvas, and also shows what hangs over the sides.
    const bool hangsOver = element.clip < 0 && (low.x < seen.min.x || high.x > seen.max.x);
    // Half of what the screen has more than the canvas: 2000 pixels at 2 per unit are 1000 units,
    // which leaves 100 on either side of a canvas of 800.
    const Vec2 beside(hangsOver ? (pixelSize.x / pixelsPerUnit() - size().x) / 2 : 0, 0);
    include(seenQuads, {glm::max(low, seen.min - beside), glm::min(high, seen.max + beside)});
    auto faded = [&](std::uint32_t color) {
        // The alpha is the top byte and is rounded: 255 at half opacity gives 128.
        auto alpha = std::uint32_t(float(color >> 24) * element.shownAlpha + 0.5f);
        return (color & 0xFFFFFF) | alpha << 24;
    };
    std::uint32_t color = faded(quad.color), second = faded(quad.secondColor);
    auto clip = std::uint8_t(element.clip < 0 ? noClip : element.clip % CanvasPainter::clipsAtOnce);
    for (int i = 0; i < 4; ++i) {
        corner[i].shape = quad.shape;
        corner[i].color = color, corner[i].secondColor = second;
        corner[i].kind = quad.kind, corner[i].style = quad.style | extraStyle, corner[i].clip = clip,
        corner[i].unused = 0;
        corner[i].extra = quad.extra;
    }
    // Corners from -1 to 1 instead of the quad's own shape, so that interpolation tells how far a
    // point lies from the middle.
    if (quad.kind == Quad::Radial) {
        corner[0].shape.x = corner[3].shape.x = -1, corner[1].shape.x = corner[2].shape.x = 1;
        corner[0].shape.y = corner[1].shape.y = -1, corner[2].shape.y = corner[3].shape.y = 1;
    }
}

// --- drawing

// What rests is kept as a picture, and what changes a little is mended there: a still page costs one rectangle a frame.
void Canvas::draw(GraphicsDevice& device, Vec2 pixels) {
    fit(pixels);
    // Must be reset before prepare(), during which place() widens them. If nothing changes, the
    // range and the damage stay empty.
    changedFrom = std::numeric_limits<int>::max(), changedTo = 0;
    damage = nothing;
    prepare();
    if (quadCount == 0) return;
    node().world().part<Pictures>().finish();
    // A new painter holds no vertices yet, so everything is uploaded.
    if (!painter) painter = std::make_unique<CanvasPainter>(device), isAllNew = true;
    bool isNew = std::exchange(isAllNew, false);
    painter->upload(vertices, quadCount, isNew ? 0 : changedFrom, isNew ? quadCount : changedTo, isNew);

    Rect whole = element().worldRect();
    painter->view = {pixels, whole.center(), pixelsPerUnit()};
    painter->glyphs = node().world().part<GlyphTexture>().get(device);
    Vec2 changed = glm::max(damage.max - damage.min, Vec2(0));
    // The damage is one rectangle around all changes, so two small ones in opposite corners count
    // as great.
    bool isGreat = isNew || changed.x * changed.y > greatChange * whole.width() * whole.height();
    framesStill = isGreat ? 0 : framesStill + 1;
    // After a great change, that frame and the next are painted directly; the second still one
    // makes the picture. Later frames mend it where there is damage and otherwise just show it.
    if (framesStill < stillFrames) {
        isKept = false;
        drawn.calls = painter->draw(batches, clips);
        return;
    }
    drawn.calls = 1;
    if (!std::exchange(isKept, true))
        drawn.calls += painter->keep(batches, clips);
    else if (changed.x > 0 && changed.y > 0)
        drawn.calls += painter->mend(batches, clips, damage, quadsWithin(damage));
    painter->drawKept();
}

// The graphics stand in the order of their quads, so neighbours merge: 0 to 4 and 4 to 12 become 0
// to 12. One that is not seen has the inverted rectangle and drops out by the comparison.
std::vector<CanvasPainter::Run> Canvas::quadsWithin(const Rect& area) const {
    std::vector<CanvasPainter::Run> runs;
    for (const Graphic* graphic : shown) {
        const Rect& seen = graphic->seen;
        if (seen.min.x > area.max.x || seen.min.y > area.max.y || seen.max.x < area.min.x || seen.max.y < area.min.y)
            continue;
        int first = graphic->firstQuad, end = first + graphic->room;
        if (!runs.empty() && runs.back().end == first)
            runs.back().end = end;
        else
            runs.push_back({first, end});
    }
    return runs;
}

}
