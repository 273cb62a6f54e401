/*
 * Shows a text as glyph quads and answers where its letters stand. The work goes through two
 * caches: `shaped` turns text, marks and font into a block, and `set` breaks that block into lines
 * for the element's width. `setText` and `setFont` call `restyle`, which only marks both as stale;
 * the next question about size, lines or letters, or the next `build`, does the work. Glyph and
 * line places count down from the text's top left corner, while quads use the element's space,
 * where y points up.
 */
#include "engine/interface/Label.h"

#include "engine/interface/Pictures.h"
#include "engine/log/Log.h"
#include "engine/text/FontFile.h"
#include "engine/text/GlyphAtlas.h"
#include "engine/text/Letters.h"
#include "engine/world/World.h"

namespace engine {

namespace {
const ComponentClass<Label> labelClass("Label");
const ComponentClass<Ground> groundClass("Ground");
constexpr float underlineWidth = 0.07f, underlineDepth = 0.14f;  // of the letter size
}

void Label::describe(Fields<Label>& f) {
    f.property("text", &Label::text, &Label::setMarkedText);
    f.property("font", &Label::font, &Label::setFont);
    f.property("textSize", &Label::textSize, &Label::setTextSize);
    f.property("textAlign", &Label::textAlign, &Label::setTextAlign);
    f.property("color", &Label::color, &Label::setColor);
    f.optional("isQuiet", &Label::isQuiet);
    f.property("lineHeight", &Label::lineHeight, &Label::setLineHeight);
    f.property("lines", &Label::lines, &Label::setLines);
    f.property("wraps", &Label::wraps, &Label::setWraps);
    f.property("shrinksTo", &Label::shrinksTo, &Label::setShrinksTo);
    f.property("endsInEllipsis", &Label::endsInEllipsis, &Label::setEndsInEllipsis);
    f.optional("textPlace", &Label::textPlace);
    f.optional("hasEvenFigures", &Label::hasEvenFigures);
    f.optional("outline", &Label::outline);
    f.optional("outlineColor", &Label::outlineColor);
    f.optional("shadowColor", &Label::shadowColor);
    f.optional("shadowOffset", &Label::shadowOffset);
    f.optional("shadowBlur", &Label::shadowBlur);
    f.optional("catchesTouches", &Graphic::catchesTouches);
    f.optional("hidesEmpty", &Graphic::hidesEmpty);
}

void Ground::describe(Fields<Ground>& f) {
    f.optional("text", &Ground::text);
    f.optional("quiet", &Ground::quiet);
}

// The nearest Ground above gives the colour, looked up each time the label is enabled; without one
// the values of a default Ground serve.
void Label::enabled() {
    Graphic::enabled();
    if (hasOwnColor) return;
    static const Ground plain;
    const Ground* ground = node().findAbove<Ground>();
    Graphic::setColor(isQuiet ? (ground ? ground : &plain)->quiet : (ground ? ground : &plain)->text);
}

void Label::setText(std::string text, Marks wanted) {
    if (content == text && marks == wanted) return;
    content = std::move(text);
    marks = wanted;
    isNamed = false;
    restyle();
}
void Label::setFont(std::string name) { fontName = std::move(name), restyle(); }
void Label::setTextSize(float size) { setSetting(&TextSetting::size, size); }
void Label::setTextAlign(TextAlign align) { setSetting(&TextSetting::align, align); }

void Label::restyle() {
    isShaped = false;
    // -1 stands for no width, so that `set` breaks the lines again even at the same width.
    setWidth = -1;
    if (!isAttached() || !node().isAwake()) return;
    if (Element* own = Element::of(node())) own->contentChanged();  // none while a component above it is being created
    changed();
}

const TextBlock& Label::shaped() {
    if (std::exchange(isShaped, true)) return block;
    Fonts& fonts = node().world().part<Fonts>();
    Font* font = fonts.find(fontName);
    if (!font) font = &fonts.standard();
    // Only the name "regular" has a bold partner; other fonts, or a missing partner, draw bold
    // text with the font itself.
    Font* bold = fontName == "regular" ? fonts.find("body-bold") : font;
    block.shape(fonts, *font, bold ? *bold : *font, parseRichText(content, marks), hasEvenFigures);
    return block;
}

const SetText& Label::set() {
    float width = element().width();
    // Only the width is compared, so a change of `setting` has to reset setWidth to take effect.
    if (setWidth != width) {
        lastSet = shaped().set(setting, width);
        setWidth = width;
    }
    return lastSet;
}

float Label::preferredWidth() { return shaped().widthOnOneLine(setting); }
float Label::preferredHeight() { return set().height; }
int Label::lineCount() { return int(set().lines.size()); }
bool Label::isCut() { return set().isCut; }

LayoutSize Label::layoutSize(Element::Axis axis) {
    // An empty text asks for no width but still for the height of one line.
    if (content.empty()) return axis == Element::X ? LayoutSize{} : LayoutSize{0, shaped().lineHeight(setting), 0};
    constexpr float room = 0.5f;  // against a line that breaks through rounding
    if (axis == Element::X) {
        float whole = preferredWidth() + room;
        // A text that wraps or ends in dots can shrink to nothing; otherwise, with a leastScale of
        // 0.6, a whole width of 200 needs at least 120.
        return {setting.wraps || setting.endsInEllipsis ? 0 : whole * setting.leastScale, whole, 0};
    }
    float height = preferredHeight();
    return {height, height, 0};
}

Vec2 Label::topLeft() {
    Rect box = element().rect();
    float rest = box.height() - set().height;
    // With 60 units to spare and a fraction of 0.5 the text starts 30 below the top; 1 puts it at
    // the top, 0 at the bottom.
    return {box.min.x, box.max.y - rest * (1 - fractionOf(textPlace).y)};
}

Rect Label::textRect() {
    const SetText& text = set();
    const Vec2 from = topLeft();
    // Starts inside out so that the first line sets both sides; without lines it stays so.
    Rect all{{1e9f, from.y - text.height}, {-1e9f, from.y}};
    for (const SetLine& line : text.lines)
        all.min.x = std::min(all.min.x, from.x + line.x), all.max.x = std::max(all.max.x, from.x + line.x + line.width);
    return all;
}

// Names a text that ends in dots where nobody has asked for them, for the author of the screen.
void Label::nameIfCut() {
#ifndef NDEBUG
    // isNamed comes last in the test, so it is set only when the warning is really written.
    if (!isCut() || setting.endsInEllipsis || std::exchange(isNamed, true)) return;
    logWarning("\"" + content + "\" has no room in " + node().path());
#endif
}

void Label::build(QuadList& out) {
    if (content.empty() || tint.a <= 0) return;
    const SetText& text = set();
    const auto shownBefore = std::exchange(pictures, {});  // not let go before they are asked for again
    nameIfCut();
    const RichText& rich = block.rich();
    Vec2 origin = topLeft();
    GlyphAtlas& atlas = node().world().part<GlyphAtlas>();

    // Each pass covers the whole text, so the shadow and outline of one letter cannot lie over its
    // neighbour's face. With `oneColor` a pass draws the letters in that colour alone and leaves
    // out pictures and underlines.
    auto addAll = [&](Vec2 shift, float growth, float blur, const Color* oneColor) {
        for (auto& glyph : text.glyphs) {
            const RichText::Style& style = rich.styles[glyph.style];
            Color color = oneColor ? *oneColor : style.color ? *style.color : tint;
            // The tint holds its own alpha already; other colours take it on here, so that fading
            // the label fades them too. A shadow of 0.4 under a tint of 0.5 gives 0.2 where the
            // style's alpha is 1.
            color.a *= style.alpha * (oneColor || style.color ? tint.a : 1);
            Vec2 pen = origin + Vec2(glyph.x, -glyph.y) + shift;
            if (!glyph.file || glyph.file->hasPictures()) {
                if (!oneColor) buildPicture(out, glyph, pen, style, color);
                continue;
            }
            const auto& place = atlas.find(*glyph.file, glyph.glyph, glyph.size);
            // Comes before the test for size, so that spaces are underlined as well.
            if (style.isUnderlined && !oneColor)
                out.addBox(Quad::Box,
                           {pen - Vec2(0, glyph.size * (underlineDepth + underlineWidth)),
                            pen + Vec2(glyph.advance, -glyph.size * underlineDepth)},
                           0, color);
            if (place.size.x <= 0) continue;
            Quad& quad = out.addGlyph(place, pen, glyph.size, color);
            float valuePerUnit = place.valuePerUnit / glyph.size;
            // The cap lies below the 0.50196 that the shader subtracts, so a point with a stored
            // value of 0 stays outside the widened letter.
            quad.shape.y = std::min(growth * valuePerUnit, 0.45f);
            quad.shape.z = blur * valuePerUnit;
        }
    };
    if (shadowColor.a > 0) addAll(shadowOffset, outline, shadowBlur, &shadowColor);
    if (outline > 0) addAll(Vec2(0), outline, 0, &outlineColor);
    addAll(Vec2(0), 0, 0, nullptr);
}

// On the middle of the capitals. Pictures of the content are a little higher than these; emoji are as wide as they say.
void Label::buildPicture(QuadList& out, const SetGlyph& glyph, Vec2 pen, const RichText::Style& style,
                         const Color& color) {
    Pictures& all = node().world().part<Pictures>();
    SpritePointer sprite;
    if (glyph.file) {
        sprite = all.letter(*glyph.file, glyph.glyph);
    } else if (style.sprite >= 0) {
        const std::string& name = block.rich().sprites[std::size_t(style.sprite)];
        sprite = all.find(all.exists("inline/" + name) ? "inline/" + name : "icons/" + name);
    }
    if (!sprite) return;
    const float side = glyph.size;
    const Vec2 middle = pen + Vec2(glyph.advance / 2, side * 0.36f);
    // An emoji keeps its proportions: 100 by 120 with an advance of 50 becomes 50 by 60. Other
    // pictures fill a square of the letter size.
    const Vec2 half = (glyph.file ? sprite->size * (glyph.advance / sprite->size.x) : Vec2(side)) * 0.5f;
    const Rect box{middle - half, middle + half};
    if (!sprite->isIcon()) {
        // Kept even while it has no texture, so that the label holds it until the next `build`.
        pictures.push_back(sprite);
        if (!sprite->texture) return all.showOnceRead(*this);
        // Emoji bring their own colours and take only the alpha.
        const Color paint = glyph.file ? Color(1, 1, 1, color.a) : color;
        out.add(Quad::Picture, box, paint, sprite->texture).uv = sprite->uv;
        return;
    }
    const auto& place = node().world().part<GlyphAtlas>().find(*sprite->iconFile, sprite->iconGlyph, side);
    out.addGlyph(place, box.min + Vec2(0, side * sprite->iconFile->descent()), side, color);
}

std::optional<std::string> Label::linkAt(Vec2 point) {
    Vec2 local = Vec2(node().toLocal(Vec3(point, 0))) - topLeft();
    const SetText& text = set();
    for (auto& line : text.lines) {
        if (-local.y < line.top || -local.y > line.top + line.height) continue;
        for (auto& glyph : text.glyphs) {
            if (glyph.character < line.first || glyph.character >= line.end) continue;
            int link = block.rich().styles[glyph.style].link;
            if (link >= 0 && local.x >= glyph.x && local.x <= glyph.x + glyph.advance)
                return block.rich().links[std::size_t(link)];
        }
    }
    return std::nullopt;
}

// In the order of the text. Letters that share a glyph, as in "ffi", share its width.
std::vector<Label::Letter> Label::letters() {
    std::vector<Letter> glyphs;
    for (auto& glyph : set().glyphs) {
        const Letter own{glyph.character, 0, glyph.x, glyph.x + glyph.advance, glyph.runsLeft};
        const bool isSame = !glyphs.empty() && glyphs.back().first == own.first;
        if (!isSame)
            glyphs.push_back(own);
        else if (glyphs.back().from == glyphs.back().to)
            glyphs.back() = own;  // an accent takes no room
        else
            glyphs.back().to = std::max(glyphs.back().to, own.to);
    }
    // Below, the next entry marks where a glyph's letters end, which holds only in the order of
    // characters.
    std::ranges::sort(glyphs, {}, &Letter::first);
    const std::u32string& text = block.rich().text;
    std::vector<Letter> all;
    for (std::size_t i = 0; i < glyphs.size(); ++i) {
        const Letter& glyph = glyphs[i];
        const std::size_t next = i + 1 < glyphs.size() ? glyphs[i + 1].first : text.size(), before = all.size();
        // A line break gets no letter of its own, so the stretch stops before it.
        const std::size_t end = std::min(next, text.find(U'\n', glyph.first));
        for (std::size_t at = glyph.first; at < end; at = all.back().end)
            all.push_back({at, std::min(letterAfter(text, at), end), 0, 0, glyph.runsLeft});
        const float width = (glyph.to - glyph.from) / float(all.size() - before);
        for (std::size_t k = before; k < all.size(); ++k) {
            // A glyph for "ffi" from 10 to 40 gives three letters of 10 each; where the text runs
            // left, the first of the three takes 30 to 40.
            const std::size_t place = glyph.runsLeft ? all.size() - 1 - k : k - before;
            all[k].from = glyph.from + width * float(place), all[k].to = all[k].from + width;
        }
    }
    return all;
}

// The caret stands at the leading side of the letter that begins at or after `character`; past the
// last letter of the line it stands at that letter's far side, and in a line without letters at
// line.x.
float Label::edgeOf(const std::vector<Letter>& all, const SetLine& line, std::size_t character) {
    auto next = std::ranges::lower_bound(all, character, {}, &Letter::first);
    if (next != all.end() && next->first < line.end) return next->runsLeft ? next->to : next->from;
    if (next == all.begin() || std::prev(next)->first < line.first) return line.x;
    const Letter& last = *std::prev(next);
    return last.runsLeft ? last.from : last.to;
}

Label::Stretch Label::caretAt(std::size_t character) {
    const std::vector<SetLine>& lines = set().lines;
    // Finds the last line that begins at or before the character: with lines from 0 and 5,
    // character 5 belongs to the second.
    auto after = std::ranges::upper_bound(lines, character, {}, &SetLine::first);
    const SetLine line = after == lines.begin() ? SetLine{} : *std::prev(after);
    return {edgeOf(letters(), line, character), 0, element().rect().max.y - topLeft().y + line.top, line.height};
}

std::size_t Label::characterAt(Vec2 place) {
    const std::vector<SetLine>& lines = set().lines;
    if (lines.empty()) return 0;
    const float down = place.y - (element().rect().max.y - topLeft().y);
    auto line = std::ranges::find_if(lines, [down](const SetLine& each) { return down < each.top + each.height; });
    if (line == lines.end()) --line;
    std::vector<Letter> all = letters();
    std::erase_if(all, [&](const Letter& letter) { return letter.first < line->first || letter.first >= line->end; });
    auto distance = [&](const Letter& letter) {
        return std::abs(place.x - std::clamp(place.x, letter.from, letter.to));
    };
    auto nearest = std::ranges::min_element(all, {}, distance);
    if (nearest == all.end()) return line->first;
    const bool isLeftHalf = place.x < (nearest->from + nearest->to) / 2;
    // For a letter from 10 to 20, x = 18 means behind it, or before it where the text runs left.
    const bool isNextOne = isLeftHalf == nearest->runsLeft;
    // Behind the last letter of a line that goes on, the caret would stand in the next line.
    const bool goesOn = std::next(line) != lines.end() && std::next(line)->first == nearest->end;
    return isNextOne && !goesOn ? nearest->end : nearest->first;
}

std::vector<Label::Stretch> Label::stretchesOf(std::size_t first, std::size_t end) {
    const std::vector<Letter> all = letters();
    const float above = element().rect().max.y - topLeft().y;
    std::vector<Stretch> found;
    for (const SetLine& line : set().lines) {
        // Lines from 0 to 10 and 10 to 18 with a stretch from 6 to 12 give one piece for 6 to 10
        // and one for 10 to 12.
        if (line.first >= end || line.end <= first) continue;
        const float from = edgeOf(all, line, std::max(first, line.first)),
                    to = edgeOf(all, line, std::min(end, line.end));
        // Where the text runs left, `from` lies to the right of `to`.
        found.push_back({std::min(from, to), std::abs(to - from), above + line.top, line.height});
    }
    return found;
}

}
