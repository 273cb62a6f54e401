#pragma once
#include "engine/interface/ScrollView.h"
#include "ui/scrolling/DragRelay.h"

namespace Game {

// Stands on something touchable inside a scroll view that lies in another scroll view. It hands each drag to the one of
// the two that can follow it.
class PassDrag : public DragRelay {
public:
    Ref<ScrollView> parentScrollRect;  // the next one further out when none is named

    void created() override;
    void dragBegan(PointerEvent& event) override;
    void dragged(PointerEvent& event) override;
    void dragEnded(PointerEvent& event) override;
    static void describe(Fields<PassDrag>& f);

private:
    Ref<ScrollView> scrollRect, activeScrollRect;
};

}
