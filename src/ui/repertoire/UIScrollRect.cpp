/*
 * Adds events to the start and end of a drag, and holds back the scroll view's own movement while
 * other code moves the content.
 */
#include "ui/repertoire/UIScrollRect.h"

namespace Game {

namespace {
const ComponentClass<UIScrollRect> uiScrollRectClass("UIScrollRect");
}

void UIScrollRect::dragBegan(PointerEvent& event) {
    onDragStart(event);
    ScrollView::dragBegan(event);
}

void UIScrollRect::dragEnded(PointerEvent& event) {
    bool wasHandled = dragHandled;
    // This call may change dragHandled, which is why its value was saved above.
    ScrollView::dragEnded(event);
    dragHandled = wasHandled;  // set first, as listeners may ask
    onDragEnd(event);
    dragHandled = false;
}

void UIScrollRect::moveOn() {
    if (!isDragHandledExternal) ScrollView::moveOn();
}

}
