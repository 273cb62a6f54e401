/*
 * Wraps the drag handling of ScrollView in two events and holds back its own motion while
 * isDragHandledExternal is set.
 */
#include "ui/framework/utils/UIScrollRect.h"

namespace Qorvane {

namespace {
const ComponentClass<UIScrollRect> uiScrollRectClass("UIScrollRect");
}

void UIScrollRect::dragBegan(PointerEvent& event) {
    onDragStart(event);
    ScrollView::dragBegan(event);
}

void UIScrollRect::dragEnded(PointerEvent& event) {
    ScrollView::dragEnded(event);
    onDragEnd(event);
}

void UIScrollRect::moveOn() {
    if (!isDragHandledExternal) ScrollView::moveOn();
}

}
