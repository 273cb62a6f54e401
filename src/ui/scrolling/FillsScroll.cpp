#include "engine/interface/LayoutGroup.h"
#include "engine/interface/ScrollView.h"

namespace Game {

using namespace engine;

namespace {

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

}
