/*
 * Walks a tree of elements once, in the constructor, and keeps what it finds as rectangles in one
 * common space: texts, opaque covers and targets for a finger. The fault methods then compare
 * these rectangles and put sentences into `found`, which each of them hands over and leaves empty.
 * They also ask the living labels, buttons and pointer input, so the elements have to stay alive
 * and in place between construction and the last question. A number counted up in drawing order
 * tells which of two things lies on top.
 */
#include "Readable.h"

#include "engine/interface/Button.h"
#include "engine/interface/Group.h"
#include "engine/interface/PointerInput.h"
#include "engine/interface/ScrollView.h"
#include "engine/world/World.h"
#include "ui/scrolling/MarqueeScroll.h"

using namespace engine;

namespace {

constexpr float slack = 3;           // units
constexpr float fingertip = 96;      // units
constexpr float leastScale = 0.79f;  // of a text that shrinks to fit
constexpr float leastContrast = 4.5f;

// The box starts inside out, so that the first corner sets both ends. All four corners are needed
// because an element may be turned: a square of 100 units turned by 45 degrees gets a box about
// 141 units wide.
Rect inCanvas(const Element& element, const Rect& own) {
    Rect all{Vec2(1e9f), Vec2(-1e9f)};
    for (Vec2 corner : {own.min, own.max, Vec2(own.min.x, own.max.y), Vec2(own.max.x, own.min.y)}) {
        const Vec2 at(element.node().toWorld(Vec3(corner, 0)));
        all.min = glm::min(all.min, at), all.max = glm::max(all.max, at);
    }
    return all;
}
Rect inCanvas(const Element& element) { return inCanvas(element, element.rect()); }

// Rectangles that don't meet give one that is inside out: 0 to 10 and 20 to 30 share 20 to 10, a
// width of -10, which `isSeen` refuses.
Rect common(const Rect& a, const Rect& b) { return {glm::max(a.min, b.min), glm::min(a.max, b.max)}; }
// How bright a colour is to the eye, 0 to 1.
float luminance(const Color& color) {
    // Undoes the sRGB curve, since light adds up only in linear values: a part of 0.5 becomes
    // about 0.21. The weights below add up to 1, so white has a luminance of 1.
    const auto linear = [](float part) {
        return part <= 0.04045f ? part / 12.92f : std::pow((part + 0.055f) / 1.055f, 2.4f);
    };
    return 0.2126f * linear(color.r) + 0.7152f * linear(color.g) + 0.0722f * linear(color.b);
}

bool isSeen(const Rect& rect, float least = 0) { return rect.width() > least && rect.height() > least; }
// The inner one may stick out by `slack` on each side: with 3, something from -2 to 102 still
// counts as held by 0 to 100.
bool holds(const Rect& outer, const Rect& inner, float slack) {
    return glm::all(glm::lessThanEqual(outer.min, inner.min + slack)) &&
           glm::all(glm::greaterThanEqual(outer.max, inner.max - slack));
}

}

// `safe` is declared before `screen` and so is ready to be copied here. A caller may narrow `safe`
// afterwards, while `screen` stays the whole canvas.
Readable::Readable(Canvas& canvas, Element& shown, IsFading isFading)
    : safe(inCanvas(canvas.element())), canvas(canvas), isFading(std::move(isFading)), screen(safe) {
    collect(shown, 1, screen, screen);
}

// Goes depth first, and an element's own graphics come before its children, which makes `drawn`
// the drawing order. The other arguments are copies, so what a mask or group changes here reaches
// its descendants but not its siblings.
void Readable::collect(Element& element, float alpha, Rect window, Rect clear, bool isFixed) {
    if (!element.node().isActiveInTree()) return;
    if (auto* group = element.node().get<CanvasGroup>()) alpha *= group->alpha();
    if (alpha < 0.05f) return;
    const Rect place = inCanvas(element);
    for (auto& part : element.node().components()) {
        auto* graphic = dynamic_cast<Graphic*>(part.get());
        if (!graphic || !graphic->isActive()) continue;
        // Counted before anything is left out, so that texts and covers share one numbering.
        ++drawn;
        if (auto* label = dynamic_cast<Label*>(graphic)) {
            if (label->text().empty() || label->color().a <= 0 || (isFading && isFading(*label))) continue;
            const Rect letters = inCanvas(element, label->textRect());
            const Rect seen = common(letters, window);
            if (isSeen(seen))
                texts.push_back({label, letters, seen, isFixed, drawn, alpha, holds(clear, letters, slack)});
        } else if (graphic->color().a * alpha > 0.6f && !graphic->isEmpty()) {
            // Only what is more than 0.6 opaque hides something: a colour of 0.9 in a group of 0.6
            // comes to 0.54 and is no cover.
            covers.push_back({&element, common(place, window), drawn});
        }
    }
    // What a list shows less than 48 units of, in either direction, is no target yet.
    if (element.node().get<ClickHandler>() && isSeen(common(place, window), fingertip / 2))
        targets.push_back({&element, common(place, window), isFixed, holds(window, place, 1)});
    // Comes after the element's own graphics and target, as the mask cuts only what is inside.
    // `clear` also loses the fading ends: a place from 0 to 400 that fades 30 below and 20 above
    // leaves 30 to 380.
    if (const auto* mask = element.node().get<Mask>()) {
        window = common(window, place);
        clear = common(clear, {place.min + Vec2(0, mask->fade().below), place.max - Vec2(0, mask->fade().above)});
    }
    isFixed = isFixed && !element.node().get<ScrollView>() && !element.node().get<Game::MarqueeScroll>();
    for (Node* child : element.node().children())
        if (Element* inner = Element::of(*child)) collect(*inner, alpha, window, clear, isFixed);
}

void Readable::report(const Text& text, const std::string& what) {
    found.push_back("\"" + text.label->text() + "\" in " + text.label->node().path() + " " + what);
}

std::vector<std::string> Readable::textFaults() {
    for (const Text& text : texts) {
        // A cut text is not reported as shrunk as well, but the two checks of its place below
        // still apply.
        if (text.label->isCut() && !(mayEnd && mayEnd(*text.label)))
            report(text, "is cut");
        else if (text.label->shrunkTo() < leastScale)
            report(text, "is shrunk to " + std::to_string(text.label->shrunkTo()));
        const Rect room = inCanvas(text.label->element());
        if (text.place.min.x < room.min.x - slack || text.place.max.x > room.max.x + slack)
            report(text, "runs out of its place");
        if (text.isFixed && !holds(safe, text.place, slack)) report(text, "leaves the screen");
    }
    return std::exchange(found, {});
}

std::vector<std::string> Readable::coverFaults() {
    for (std::size_t index = 0; index < texts.size(); ++index) {
        const Text& text = texts[index];
        for (std::size_t i = index + 1; i < texts.size(); ++i) {
            const Rect both = common(text.seen, texts[i].seen);
            // Boxes of neighbouring lines may overlap a little: 200 by 8 units pass, 200 by 12 are
            // a fault.
            if (both.width() > slack && both.height() > 10 && !isCovered(both, text.order, texts[i].order))
                report(text, "lies on \"" + texts[i].label->text() + "\"");
        }
        for (const Cover& cover : covers) {
            if (cover.order < text.order || cover.element->node().isInside(text.label->node())) continue;
            const Rect both = common(text.seen, cover.place);
            const bool isWhole = holds(cover.place, text.seen, slack);  // a page over a page
            // Text 5 under page 8 under button 12: the page already hides what text and button
            // share, so the button is not to blame.
            if (!isWhole && both.width() > slack && both.height() > 14 && !isCovered(both, text.order, cover.order))
                report(text, "is covered in part by " + cover.element->node().name());
        }
    }
    return std::exchange(found, {});
}

// Something drawn between them hides what they share.
bool Readable::isCovered(const Rect& both, std::size_t lower, std::size_t upper) const {
    return std::ranges::any_of(covers, [&](const Cover& cover) {
        return cover.order > lower && cover.order < upper && holds(cover.place, both, 1);
    });
}

std::vector<std::string> Readable::touchFaults() {
    for (const Target& target : targets) lookAt(target);
    return std::exchange(found, {});
}

void Readable::lookAt(const Target& target) {
    auto report = [&](const std::string& what) { found.push_back(target.element->node().path() + " " + what); };
    if (target.isFixed && !holds(screen, target.place, 48)) report("leaves the screen");
    if (!holds(screen, target.place, 0) || holds(target.place, screen, 0)) return;  // the second: a veil below a modal
    // Asks the game's own input what a touch in the middle would hit, rather than the lists
    // gathered before.
    Node* hit = canvas.node().world().part<PointerInput>().nodeAt(canvas.toPixels(target.place.center()));
    const Element* above = Element::of(hit);
    const bool isOwn = hit && (hit->isInside(target.element->node()) || target.element->node().isInside(*hit));
    // Something that hides the target entirely, as a window does, is no fault. Only what leaves a
    // part of it open misleads the player.
    if (!isOwn && above && !holds(inCanvas(*above), target.place, 1)) report("is covered by " + hit->name());
    if (!target.isWhole) return;  // it can be scrolled into sight
    // A small button counts as large as a fingertip, unless another one begins there.
    const Vec2 missing = glm::max(Vec2(fingertip) - target.place.size(), Vec2(0)) * 0.5f;
    // A button of 60 by 120 lacks 36 units in width, so it gets 18 more on either side. If it
    // spans 0 to 60, its finger reaches 78: a neighbour from 70 on is too close, one from 76 on is
    // within the slack.
    const Rect finger{target.place.min - missing, target.place.max + missing};
    for (const Target& other : targets) {
        if (&other == &target || other.element->node().isInside(target.element->node()) ||
            holds(other.place, target.place, 1))
            continue;
        if (isSeen(common(finger, other.place), slack) && !holds(target.place, other.place, 1))
            report("has no room beside " + other.element->node().name());
    }
}

std::vector<std::string> Readable::faintTexts(const Image& ground) {
    for (const Text& text : texts) {
        const bool isBelow = std::ranges::any_of(covers, [&](const Cover& cover) {  // as below a window
            return cover.order > text.order && isSeen(common(cover.place, text.seen), slack);
        });
        if (!text.isClear || isBelow) continue;
        const auto* button = text.label->node().findAbove<Pressable>();
        if (button && !button->canBePressed()) continue;  // pales, as all that is disabled
        // The number is cut off, not rounded, so that 4.49 is not reported as 4.5.
        if (const float found = contrast(text, ground); found < leastContrast)
            report(text, "is faint: " + std::to_string(found).substr(0, 4) + " to 1");
    }
    return std::exchange(found, {});
}

// The contrast where the text is hardest to read. A few points are left out: they lie between the letters, or beyond
// the edge of their ground.
float Readable::contrast(const Text& text, const Image& ground) const {
    constexpr float edge = 0.2f;  // of the height of a line, above and below the letters
    constexpr float fewPoints = 0.1f;
    std::vector<Color> colors;
    const RichText rich = parseRichText(text.label->text());
    for (const RichText::Style& style : rich.styles) {
        Color color = style.color.value_or(text.label->color());
        color.a *= style.alpha * text.alpha;
        if (style.sprite < 0) colors.push_back(color);
    }
    const float margin = std::min(text.place.height(), text.label->textSize()) * edge;
    // Heights grow upwards on the canvas and downwards in the picture, so the upper edge gives the
    // first row.
    const Vec2 from = canvas.toPixels({text.seen.min.x, text.seen.max.y - margin});
    const Vec2 to = canvas.toPixels({text.seen.max.x, text.seen.min.y + margin});
    // The greatest contrast there is, white on black: 1.05 / 0.05. It remains when no point could
    // be measured, and then the text is not called faint.
    float least = 21;
    for (const Color& color : colors) {
        std::vector<float> all;
        for (int y = std::max(0, int(from.y)); y < std::min(ground.height, int(to.y)); ++y)
            for (int x = std::max(0, int(from.x)); x < std::min(ground.width, int(to.x)); ++x) {
                const Label& label = *text.label;
                // An outline surrounds the letters, so they are read against it and not against
                // the picture. Without one, the shadow darkens or tints the ground by its own
                // alpha.
                const Color below = label.outline > 0
                                        ? label.outlineColor.withAlpha(1)
                                        : lerp(ground.colorAt(x, y), label.shadowColor, label.shadowColor.a);
                const float one = luminance(below), other = luminance(lerp(below, color.withAlpha(1), color.a));
                all.push_back((std::max(one, other) + 0.05f) / (std::min(one, other) + 0.05f));
            }
        if (all.empty()) continue;
        // Of 1000 points the 100 worst are passed over, and the next one counts. Of fewer than ten
        // none is, as the index becomes 0.
        const auto hard = all.begin() + std::ptrdiff_t(float(all.size()) * fewPoints);
        std::ranges::nth_element(all, hard);
        least = std::min(least, *hard);
    }
    return least;
}
