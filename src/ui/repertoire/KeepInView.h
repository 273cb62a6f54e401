#pragma once
#include "engine/interface/ScrollView.h"

namespace Game {

using namespace engine;

// Scrolls smoothly until an item is in sight. The player's finger stops it at once.
class KeepInView : public Component, public DragHandler {
public:
    Ref<ScrollView> scrollRect;  // the one beside it when none is named
    bool alignToEnd = false;     // puts the item's end at the window's end, unless the item is longer than the window

    void goToItem(const Element& target, bool instant = false);
    void goToItem(const Element& target, float size, bool instant = false);  // for an item that will have this size
    void cancel() { lerp = false; }

    void dragBegan(PointerEvent&) override { cancel(); }
    void dragged(PointerEvent&) override { cancel(); }
    void dragEnded(PointerEvent&) override { cancel(); }
    void created() override;
    void update() override;
    static void describe(Fields<KeepInView>& f);

private:
    Vec2 lerpTarget{0};
    bool lerp = false;
    double began = 0;  // real time
};

}
