#include "engine/interface/LayoutGroup.h"
#include "engine/interface/ScrollView.h"

namespace Game {

using namespace engine;

namespace {

// Inside a scroll view: at least as high as its window, so that what fills has the room that is left on long screens.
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
