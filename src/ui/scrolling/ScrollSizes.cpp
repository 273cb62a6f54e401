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

void SizeScrollFromContent::lateUpdate() {
    if ((showComplete && !std::exchange(isDirty, false)) || !scrollRect || !scrollRect->content || !contentRect) return;
    float height = scrollRect->content->height();
    scrollLayoutElement->setPreferred({contentRect->width(), std::clamp(height, 0.0f, maxHeight)});
    scrollRect->setEnabled(height > maxHeight);
}

}
