#pragma once
#include "engine/interface/ScrollView.h"
#include "ui/scrolling/DragRelay.h"

namespace Game {

// For something that can be touched inside a scroll view that lies in another one: the drag goes to the one that can
// follow it.
class PassDrag : public DragRelay {
public:
    Ref<ScrollView> parentScrollRect;  // the next one outwards when none is named

    void created() override;
    void dragBegan(PointerEvent& event) override;
    void dragged(PointerEvent& event) override;
    void dragEnded(PointerEvent& event) override;
    static void describe(Fields<PassDrag>& f);

private:
    Ref<ScrollView> scrollRect, activeScrollRect;
};

}
