/*
 * Carries a row of marquee items across its scroll view and starts it again after each crossing.
 * Items are built from a blueprint or handed over as a list. The first update that finds items
 * schedules the start; resetContent() puts the row at its starting edge, and endOfScroll() halts
 * it and schedules the next round.
 */
#include "ui/repertoire/MarqueeScrollDrag.h"

#include "ui/widgets/UIUtil.h"

namespace Game {

const ComponentClass<MarqueeScrollDrag> marqueeScrollDragClass("MarqueeScrollDrag");

void MarqueeScrollDrag::describe(Fields<MarqueeScrollDrag>& f) {
    f("marqueeItemBlueprint", &MarqueeScrollDrag::marqueeItemBlueprint);
    f.optional("scrollSpeed", &MarqueeScrollDrag::scrollSpeed);
    f.optional("startDelaySeconds", &MarqueeScrollDrag::startDelaySeconds);
    f.optional("refreshDelaySeconds", &MarqueeScrollDrag::refreshDelaySeconds);
    f.optional("startAtEnd", &MarqueeScrollDrag::startAtEnd);
    f.method("pause", &MarqueeScrollDrag::pause);
    f.method("play", &MarqueeScrollDrag::play);
}

void MarqueeScrollDrag::created() {
    scrollRect = node().get<ScrollView>();
    if (scrollRect) prepare(*scrollRect);
}

// Builds the item inside the view's content, so both must exist by then. A blueprint without a
// MarqueeItem still leaves its node in the row, but the caller gets null.
MarqueeItem* MarqueeScrollDrag::addItem() {
    Node& made = marqueeItemBlueprint.instantiate(&scrollRect->content->node());
    UIUtil::resetTransform(made);
    auto* item = made.get<MarqueeItem>();
    if (item) items.emplace_back(item);
    return item;
}

void MarqueeScrollDrag::setItems(std::optional<std::vector<Ref<MarqueeItem>>> newItems) {
    items = newItems.value_or(std::vector<Ref<MarqueeItem>>());
    if (!newItems) cleanup();
}

void MarqueeScrollDrag::play(bool restart) {
    goOn();
    if (restart) resetContent();
}

// After each crossing this starts the row again, although a refresh is already waiting to do so. The row therefore
// starts twice: within one frame or, with other delays, within their difference.
void MarqueeScrollDrag::update() {
    if (!hasStarted && !items.empty()) {
        hasStarted = true;
        startAfter(startDelaySeconds);
    }
    if (scrollRect) moveStep(*scrollRect);
}

void MarqueeScrollDrag::resetContent() {
    if (!scrollRect) return;
    // With startAtEnd and a window 400 wide the row is put at 400, just past the right edge.
    putAt(*scrollRect, startAtEnd ? scrollRect->window().width() : 0);
    moving = !items.empty();
}

void MarqueeScrollDrag::endOfScroll() {
    moving = false;
    cleanup();
    resetAfter(refreshDelaySeconds);
}

}
