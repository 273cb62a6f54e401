/*
 * Turns a sprite into quads: as an icon, in slices, in tiles or as one piece that may be partly
 * filled. A name given before the node is awake waits in `name` and is looked up in created; from
 * then on setSprite asks Pictures directly. Setters call `changed` only when something differs,
 * and build then draws anew. A sprite whose texture is not there yet draws nothing and has itself
 * called again by Pictures.
 */
#include "engine/interface/Picture.h"

#include "engine/math/Palette.h"
#include "engine/text/GlyphAtlas.h"
#include "engine/world/World.h"

namespace engine {

namespace {

const ComponentClass<Picture> pictureClass("Image");

Rect scaledInto(const Rect& box, Vec2 size) {  // whole, and in the middle
    float scale = std::min(box.width() / size.x, box.height() / size.y);
    return {box.center() - size * (scale / 2), box.center() + size * (scale / 2)};
}

bool isRound(PictureFill fill) { return fill == PictureFill::clockwise || fill == PictureFill::counterclockwise; }

// Takes away what is not filled yet; `size` is the length of the whole on each axis.
void cut(Rect& rect, PictureFill fill, float share, Vec2 size) {
    if (fill == PictureFill::whole || isRound(fill)) return;
    const int axis = fill == PictureFill::right || fill == PictureFill::left ? 0 : 1;
    // With right as the fill, a share of 0.25 and a size of 200, max.x moves by -0.75 * 200 =
    // -150, and the first 50 units are left. With left, min.x moves by 150 and the last 50 are
    // left.
    const bool fromStart = fill == PictureFill::right || fill == PictureFill::up;
    (fromStart ? rect.max : rect.min)[axis] += (fromStart ? share - 1 : 1 - share) * size[axis];
}
}

void Picture::describe(Fields<Picture>& f) {
    f.property("color", &Graphic::color, &Graphic::setColor);
    f.property("sprite", &Picture::spriteName, &Picture::setSpriteName);
    f.optional("fit", &Picture::fit);
    f.optional("fill", &Picture::fill);
    f.optional("shade", &Picture::shade);
    f.property("fillAmount", &Picture::fillAmount, &Picture::setFillAmount);
    f.optional("catchesTouches", &Graphic::catchesTouches);
    f.optional("hidesEmpty", &Graphic::hidesEmpty);
}

void Picture::created() {
    Graphic::created();
    if (!name.empty()) setSprite(std::string_view(std::exchange(name, {})));
}

void Picture::setSprite(SpritePointer sprite) {
    name.clear();  // code may have chosen another one before this begins
    if (shown == sprite) return;
    shown = std::move(sprite);
    // Another picture may have another size, so the layout has to hear of it as well as the
    // drawing.
    if (Element* own = Element::of(node())) own->contentChanged();
    changed();
}

void Picture::setSprite(std::string_view path) {
    if (!isAttached() || !node().isAwake())
        name = path;
    else
        setSprite(node().world().part<Pictures>().find(path));
}

void Picture::setWindow(const Rect& window) {
    if (std::exchange(part, window) != window) changed();
}

void Picture::setFillAmount(float share) {
    if (std::exchange(amount, share) != share) changed();
}

LayoutSize Picture::layoutSize(Element::Axis axis) {
    // A picture that covers takes whatever room it gets and so asks for none; nor does one that is
    // not there.
    if (!shown || fit == PictureFit::cover) return {};
    return {shown->border.sum(axis), shown->size[axis], 0};
}

void Picture::build(QuadList& out) {
    Rect box = element().rect();
    // Also keeps the divisions by the size of the box below from meeting a zero.
    if (box.width() <= 0 || box.height() <= 0 || tint.a <= 0) return;
    const float share = std::clamp(amount, 0.0f, 1.0f);
    if (!shown) {
        cut(box, fill, share, box.size());
        // A plain box in the tint. While a name still waits to be looked up nothing is drawn, so
        // that no coloured box flashes up before the picture.
        if (!hidesEmpty && name.empty() && box.width() > 0 && box.height() > 0) out.addBox(Quad::Box, box, 0, tint);
        return;
    }
    if (shown->isIcon()) return buildIcon(out, box);
    if (!shown->texture) return node().world().part<Pictures>().showOnceRead(*this);
    // The cases exclude each other in this order: a picture with a border ignores window, fit and
    // fill, and one with a window ignores fit, fill and shade.
    if (shown->border != Edges{}) {
        buildSlices(out, box);
        return buildShade(out);
    }
    if (part != Rect{Vec2(0), Vec2(1)}) return buildTiles(out, box);
    if (fit == PictureFit::contain) box = scaledInto(box, shown->size);

    Rect uv = shown->uv;
    if (fit == PictureFit::cover) {
        // The share of the picture that can be seen on each axis. A box of 200 by 100 with a
        // picture of 100 by 100 is scaled by 2, so 100 by 50 of the picture fit: all of its width
        // and the middle half of its height.
        Vec2 wanted = box.size() / std::max(box.width() / shown->size.x, box.height() / shown->size.y) / shown->size;
        Vec2 middle = uv.center(), half = (uv.max - uv.min) * 0.5f * wanted;
        uv = {middle - half, middle + half};
    }
    cut(box, fill, share, element().extent());
    // The size keeps its sign here. On a sheet uv.min.y is the larger one, and the negative length
    // makes the cut move the right way.
    cut(uv, fill, share, shown->uv.max - shown->uv.min);
    if (share <= 0 && fill != PictureFill::whole && !isRound(fill)) return;
    Quad& quad = out.add(isRound(fill) ? Quad::Radial : Quad::Picture, box, tint, shown->texture);
    quad.uv = uv;
    if (isRound(fill)) quad.shape = {0, 0, share, fill == PictureFill::clockwise ? 0 : -4 * share};
    buildShade(out);
}

void Picture::buildTiles(QuadList& out, const Rect& box) const {
    constexpr float mostTiles = 64;
    Vec2 first = glm::floor(part.min), size = part.size(), uvSize = shown->uv.max - shown->uv.min;
    if (size.x <= 0 || size.y <= 0 || size.x > mostTiles || size.y > mostTiles) return;
    // One quad for each whole step that the window touches. A window from 0.5 to 2.5 on an element
    // 200 wide gives pieces of 50, 100 and 50 units, the first with the right half of the picture.
    for (float y = first.y; y < part.max.y; ++y)
        for (float x = first.x; x < part.max.x; ++x) {
            Vec2 from = glm::max(part.min, Vec2(x, y)), to = glm::min(part.max, Vec2(x, y) + Vec2(1));
            if (to.x <= from.x || to.y <= from.y) continue;
            Rect place{box.min + (from - part.min) / size * box.size(), box.min + (to - part.min) / size * box.size()};
            out.add(Quad::Picture, place, tint, shown->texture).uv = {shown->uv.min + uvSize * (from - Vec2(x, y)),
                                                                      shown->uv.min + uvSize * (to - Vec2(x, y))};
        }
}

// The same shape below, many times and a little apart, each hardly seen: together they have a soft edge.
void Picture::buildShade(QuadList& out) const {
    if (shade <= 0) return;
    constexpr int copies = 20;
    constexpr float thick = 144, turn = 2.4f;  // a thing as high lies that far above the ground; radians between copies
    const float scale = std::clamp(element().height() / thick, 0.3f, 1.0f);
    const Vec2 middle(7, -11);
    constexpr float softness = 13;
    // The shadows must be drawn first, so the quads are taken out, their dark copies put in, and
    // the originals added again on top.
    std::vector<Quad> own = std::move(out.quads);
    out.quads.clear();
    out.quads.reserve(own.size() * (copies + 1));
    // The alpha of one copy is chosen so that 20 on top of each other give the wanted darkness:
    // for 0.5 that is 1 - 0.5^(1/20), about 0.034.
    const std::uint32_t dark = packed(Palette::ink.withAlpha(1 - std::pow(1 - shade * tint.a, 1.0f / copies)));
    for (int i = 0; i < copies; ++i) {
        // The root spreads the copies evenly over a disc instead of crowding them in its middle.
        const float far = softness * std::sqrt((float(i) + 0.5f) / copies), angle = turn * float(i);
        const Vec2 shift = (middle + Vec2(std::cos(angle), std::sin(angle)) * far) * scale;
        for (Quad quad : own) {
            quad.place = {quad.place.min + shift, quad.place.max + shift};
            quad.kind = Quad::Silhouette;
            quad.color = dark;
            out.quads.push_back(quad);
        }
    }
    out.quads.insert(out.quads.end(), own.begin(), own.end());
    // The count covers all quads in the list, which holds as long as they belong to this one part.
    out.parts.back().count = int(out.quads.size());
}

void Picture::buildIcon(QuadList& out, Rect box) const {
    // Icons are square and keep to the shorter side of the box; fit, fill, window and shade do not
    // touch them.
    const Rect square = scaledInto(box, Vec2(1));
    float size = square.width();
    const auto& glyph = node().world().part<GlyphAtlas>().find(*shown->iconFile, shown->iconGlyph, size);
    out.addGlyph(glyph, square.min + Vec2(0, size * shown->iconFile->descent()), size, tint);
}

void Picture::buildSlices(QuadList& out, const Rect& box) const {
    const Edges& border = shown->border;
    Vec2 ends(border.sum(0), border.sum(1));
    // At another height than the picture's own, ends that leave no middle shrink along.
    float scale = std::min({1.0f, ends.x > 0 ? box.width() / ends.x : 1, ends.y > 0 ? box.height() / ends.y : 1});
    // Without borders above and below, the picture is scaled to the height of the box, and its
    // ends along with it. One 40 high in a box of 80 has a left border of 20 drawn 40 wide, unless
    // both ends would then be wider than the box. The next case does the same for the other axis.
    if (ends.y <= 0 && shown->size.y > 0)
        scale = std::min(box.height() / shown->size.y, ends.x > 0 ? box.width() / ends.x : 1e9f);
    if (ends.x <= 0 && shown->size.x > 0)
        scale = std::min(box.width() / shown->size.x, ends.y > 0 ? box.height() / ends.y : 1e9f);
    Vec2 uvSize = shown->uv.max - shown->uv.min;
    float x[4] = {box.min.x, box.min.x + border.left * scale, box.max.x - border.right * scale, box.max.x};
    float y[4] = {box.min.y, box.min.y + border.bottom * scale, box.max.y - border.top * scale, box.max.y};
    float u[4] = {0, border.left / shown->size.x, 1 - border.right / shown->size.x, 1};
    float v[4] = {0, border.bottom / shown->size.y, 1 - border.top / shown->size.y, 1};
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column) {
            // A side without a border, or a middle that has been used up, leaves a slice without
            // area.
            if (x[column + 1] <= x[column] || y[row + 1] <= y[row]) continue;
            Quad& quad =
                out.add(Quad::Picture, {{x[column], y[row]}, {x[column + 1], y[row + 1]}}, tint, shown->texture);
            quad.uv = {shown->uv.min + uvSize * Vec2(u[column], v[row]),
                       shown->uv.min + uvSize * Vec2(u[column + 1], v[row + 1])};
        }
}

}
