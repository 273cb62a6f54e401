/*
 * Scrolls a list to one of its items, at once or in a glide. goToItem() measures where the item
 * starts and stores the content position that shows it; update() then covers a share of the
 * remaining way in each frame until it arrives or cancel() ends the glide.
 */
#include "ui/repertoire/KeepInView.h"

#include "engine/interface/Canvas.h"
#include "engine/world/World.h"

namespace Game {

namespace {
const ComponentClass<KeepInView> keepInViewClass("KeepInView");
constexpr float glideSpeed = 7.5f;   // share of the remaining way that is taken in a second
constexpr float arrived = 0.005f;    // units
constexpr double growingTime = 0.5;  // seconds in which an item that opens may still make its list longer
}

void KeepInView::describe(Fields<KeepInView>& f) {
    f.optional("scrollRect", &KeepInView::scrollRect);
    f.optional("alignToEnd", &KeepInView::alignToEnd);
}

void KeepInView::created() {
    if (!scrollRect) scrollRect = node().get<ScrollView>();
}

void KeepInView::goToItem(const Element& target, bool instant) {
    if (scrollRect) goToItem(target, scrollRect->horizontal ? target.width() : target.height(), instant);
}

void KeepInView::goToItem(const Element& target, float size, bool instant) {
    if (!scrollRect || !scrollRect->content) return;
    Element& panel = *scrollRect->content;
    // The measurements below need current positions, also when items were added or resized in this
    // same frame.
    if (Canvas* canvas = panel.canvas()) canvas->layOutNow();
    auto axis = scrollRect->horizontal ? Element::X : Element::Y;
    // The start is the left edge, or the upper one.
    auto startOf = [axis](const Rect& rect) {
        return axis == Element::X ? Vec3(rect.min.x, 0, 0) : Vec3(0, rect.max.y, 0);
    };
    Vec3 way = panel.node().toLocal(target.node().toWorld(startOf(target.rect()))) - startOf(panel.rect());
    // Distance from the start of the content to the start of the item. It is negated for columns,
    // because y grows upwards while the list runs down.
    float start = axis == Element::X ? way.x : -way.y, window = scrollRect->window().extent()[axis];
    // An item that starts at 500 and is 100 long, in a window of 300, gives 500 + 100 - 300 = 300,
    // so it fills the last 100 units of the window.
    if (alignToEnd && size <= window) start += size - window;
    start = std::max(0.0f, start);
    lerpTarget = panel.anchoredPosition();
    // The content moves against the scrolling: left for a row, up for a column. The target is
    // stored as computed, and within() is applied anew on each use, since the list may grow
    // meanwhile.
    lerpTarget[axis] = axis == Element::X ? -start : start;
    lerp = !instant;
    began = world().time.real;
    if (instant) panel.setAnchoredPosition(scrollRect->within(lerpTarget));
}

void KeepInView::update() {
    if (!lerp || !scrollRect || !scrollRect->content) return;
    scrollRect->stopMovement();
    Element& panel = *scrollRect->content;
    Vec2 at = panel.anchoredPosition(), to = scrollRect->within(lerpTarget);
    // At 60 frames a second this is an eighth of the way. The clamp keeps a long frame from
    // overshooting.
    at = mix(at, to, std::clamp(world().time.delta * glideSpeed, 0.0f, 1.0f));
    panel.setAnchoredPosition(at);
    // A target still out of reach may come into reach while the list grows, so the glide goes on
    // at the current limit until the time is up.
    bool mayGrow = to != lerpTarget && world().time.real - began < growingTime;
    if (glm::length(at - to) < arrived && !mayGrow) lerp = false;
}

}
