#include "ui/framework/utils/UIScrollRect.h"

#include "engine/interface/Canvas.h"
#include "engine/interface/PointerInput.h"
#include "engine/world/World.h"

namespace Qorvane {

namespace {
const ComponentClass<UIScrollRect> uiScrollRectClass("UIScrollRect");
}

void UIScrollRect::dragBegan(PointerEvent& event) {
    dragHandled = false;
    onDragStart(event);
    ScrollView::dragBegan(event);
}

void UIScrollRect::dragEnded(PointerEvent& event) {
    ScrollView::dragEnded(event);
    onDragEnd(event);
    dragHandled = false;
}

void UIScrollRect::moveOn() {
    if (!isDragHandledExternal) ScrollView::moveOn();
}

void UIScrollRect::setContentPosition(Vec2 position) {
    if (!content) return;
    float slip = float(world().part<PointerInput>().dragThreshold());  // pixels
    if (Canvas* canvas = window().canvas()) slip /= std::max(0.01f, canvas->pixelsPerUnit());
    Vec2 way = glm::abs(position - content->anchoredPosition());
    if ((horizontal && way.x > slip) || (vertical && way.y > slip)) dragHandled = true;
    ScrollView::setContentPosition(position);
}

}
