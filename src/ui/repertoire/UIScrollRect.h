#pragma once
#include "engine/interface/ScrollView.h"

namespace Game {

using namespace engine;

// A scroll view that reports its drags and lets other code move its content.
class UIScrollRect : public ScrollView {
public:
    Event<PointerEvent&> onDragStart;    // before the view follows the finger
    Event<PointerEvent&> onDragEnd;      // after the view has let go
    bool isDragHandledExternal = false;  // other code moves the content: no rolling on, no springing back

    void dragBegan(PointerEvent& event) override;
    void dragEnded(PointerEvent& event) override;
    static void describe(Fields<UIScrollRect>& f) { f.inherit<ScrollView>(); }

protected:
    void moveOn() override;
};

}
