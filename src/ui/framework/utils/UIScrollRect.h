#pragma once
#include "engine/interface/ScrollView.h"

namespace Qorvane {

using namespace engine;

// The scroll view of the game's lists. It tells of drags, and whether one of them moved its content: of two views, one
// inside the other, that decides who keeps the drag.
class UIScrollRect : public ScrollView {
public:
    Event<PointerEvent&> onDragStart;  // before the view follows it
    Event<PointerEvent&> onDragEnd;    // after the view let go

    // A single move was longer than a finger's slip. Good until the drag ends.
    bool isDragHandled() const { return dragHandled; }
    bool isDragHandledExternal = false;  // somebody else moves the content: no rolling on, no springing back

    void dragBegan(PointerEvent& event) override;
    void dragEnded(PointerEvent& event) override;
    static void describe(Fields<UIScrollRect>& f) { f.inherit<ScrollView>(); }

protected:
    void moveOn() override;
    void setContentPosition(Vec2 position) override;

private:
    bool dragHandled = false;
};

}
