#include "ui/scrolling/ScrollSizes.h"

#include "ui/views/UILayer.h"
#include "ui/views/UIScreen.h"

namespace Game {

namespace {
const ComponentClass<SizeScrollFromContent> sizeScrollFromContentClass("SizeScrollFromContent");

// For an element inside a scroll view: makes it at least as high as the window, so that parts that fill it get the room
// that is left on long screens.
struct FillsScroll final : Component {
    void lateUpdate() override {
        const auto* scroll = node().findAbove<ScrollView>();
        auto& size = node().getOrAdd<LayoutElement>();
        const float height = scroll ? scroll->window().height() : -1;
        if (size.minHeight == height) return;
        size.minHeight = height;
        size.changed();
    }
    static void describe(Fields<FillsScroll>&) {}
};
const ComponentClass<FillsScroll> fillsScrollClass("FillsScroll");
}

void SizeScrollFromContent::created() {
    scrollRect = node().get<ScrollView>();
    contentRect = Element::on(node()).parent();
    scrollLayoutElement = node().getOrAdd<LayoutElement>();
    if (scrollRect) scrollRect->setEnabled(false);
}

void SizeScrollFromContent::started() {
    auto* screen = node().findAbove<UIScreen>();
    if (!screen || !screen->layer) return;
    UILayer* layer = screen->layer.get();
    layer->onViewDidShow.subscribe(this, [this, layer](UIView*) {
        showComplete = isDirty = true;
        layer->onViewDidShow.unsubscribe(this);
    });
}

// What the window leaves it, with all that stands above and below it there.
float SizeScrollFromContent::roomOnScreen() const {
    constexpr float margin = 96;  // between the window and the edge of the screen
    const Element* part = &Element::on(node());
    float others = 0;
    for (; part->parent() && !part->parent()->node().get<UIScreen>(); part = part->parent()) {
        const auto* column = part->parent()->node().get<LinearLayout>();
        if (column && column->axis == Element::Y)
            others += part->parent()->layoutSize(Element::Y).preferred - part->layoutSize(Element::Y).preferred;
    }
    const Element* screen = part->parent();
    if (!screen) return 0;
    return std::max(screen->height() - 2 * (std::abs(part->anchoredPosition().y) + margin) - others, 0.0f);
}

void SizeScrollFromContent::lateUpdate() {
    const bool isFree = maxHeight <= 0;
    if ((!isFree && showComplete && !std::exchange(isDirty, false)) || !scrollRect || !scrollRect->content ||
        !contentRect)
        return;
    const float height = scrollRect->content->height(), most = isFree ? roomOnScreen() : maxHeight;
    scrollRect->setEnabled(height > most);
    const Vec2 wanted(contentRect->width(), std::clamp(height, 0.0f, most));
    if (wanted != Vec2(scrollLayoutElement->preferredWidth, scrollLayoutElement->preferredHeight))
        scrollLayoutElement->setPreferred(wanted);
}

}
