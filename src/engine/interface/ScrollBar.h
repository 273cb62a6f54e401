#pragma once
#include "engine/interface/Group.h"
#include "engine/interface/ScrollView.h"

namespace engine {

// On the window of an upright scroll view, beside its mask: what goes on beyond an end fades out there.
class SoftEnds final : public Component {
public:
    float length = 64;  // units

    void created() override;
    void lateUpdate() override;
    static void describe(auto& f) { f.optional("length", &SoftEnds::length); }

private:
    Ref<ScrollView> view;
    Ref<Mask> mask;
    Vec3 seen{-1};  // the content's place and height, and the window's height
};

// Tells how far a scroll view has come, and how long its content is. It shows while that moves, and can be dragged
// itself.
class ScrollBar final : public Component, public DragHandler {
public:
    Ref<ScrollView> view;  // the one around it when none is named
    Ref<Element> handle;   // moves and grows along the bar
    bool isDragged() const { return dragging; }

    void dragBegan(PointerEvent&) override;
    void dragged(PointerEvent& event) override;
    void dragEnded(PointerEvent&) override { dragging = false; }

    void created() override;
    void started() override;
    void lateUpdate() override;
    void disabled() override { dragging = false; }  // the finger is not heard of again
    static void describe(auto& f) { f.optional("view", &ScrollBar::view), f("handle", &ScrollBar::handle); }

private:
    int axis() const { return view->vertical ? Element::Y : Element::X; }
    float shareSeen() const;  // of the content, at most 1
    float handleLength() const;
    bool dragging = false, isShown = false;
    Vec2 begunAt{0};  // the view's position when the drag began
    double movedAt = 0;
};

}
