/*
 * Offers a drag to the nearest scroll view and to the next one above it, until one of them reports
 * it as handled. That one then gets the movements, while the start and the end go to both so that
 * neither is left in the middle of a drag.
 */
#include "ui/scrolling/DragRelay.h"

namespace Game {

const ComponentClass<PassDrag> passDragClass("PassDrag");

void PassDrag::created() {
    DragRelay::created();
    scrollRect = node().findAbove<ScrollView>();
    for (Node* above = scrollRect ? scrollRect->node().parent() : nullptr; above && !parentScrollRect;
         above = above->parent())
        parentScrollRect = above->get<ScrollView>();
}

void PassDrag::dragBegan(PointerEvent& event) {
    activeScrollRect = nullptr;
    if (scrollRect) scrollRect->dragBegan(event);
    if (parentScrollRect) parentScrollRect->dragBegan(event);
    pass(&DragHandler::dragBegan, event);
}

void PassDrag::dragged(PointerEvent& event) {
    if (activeScrollRect) {
        if (!(activeScrollRect == scrollRect)) pass(&DragHandler::dragged, event);
        // Tested again because passing the event on can run code that removes the view.
        if (activeScrollRect) activeScrollRect->dragged(event);
        return;
    }
    if (scrollRect) {
        scrollRect->dragged(event);
        if (scrollRect && scrollRect->isDragHandled()) return void(activeScrollRect = scrollRect);
    }
    if (parentScrollRect) {
        parentScrollRect->dragged(event);
        // Nobody has claimed the drag yet, so the next movement asks both again, the inner one
        // first.
        if (!parentScrollRect || !parentScrollRect->isDragHandled()) return;
        activeScrollRect = parentScrollRect;
    }
    pass(&DragHandler::dragged, event);
}

void PassDrag::dragEnded(PointerEvent& event) {
    if (scrollRect) scrollRect->dragEnded(event);
    if (parentScrollRect) parentScrollRect->dragEnded(event);
    activeScrollRect = nullptr;
    pass(&DragHandler::dragEnded, event);
}

}
