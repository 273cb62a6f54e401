#pragma once
#include "engine/interface/ScrollView.h"

namespace Game {

using namespace engine;

// A scroll view that tells of its drags and lets others move its content.
class UIScrollRect : public ScrollView {
public:
    Event<PointerEvent&> onDragStart;    // before the view follows it
    Event<PointerEvent&> onDragEnd;      // after the view let go
    bool isDragHandledExternal = false;  // somebody else moves the content: no rolling on, no springing back

    void dragBegan(PointerEvent& event) override;
    void dragEnded(PointerEvent& event) override;
    static void describe(Fields<UIScrollRect>& f) { f.inherit<ScrollView>(); }

protected:
    void moveOn() override;
};

}
