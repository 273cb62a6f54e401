#pragma once
#include "ui/scrolling/DragRelay.h"

namespace Game {

enum class ScrollDirection { NONE, VERTICAL, HORIZONTAL };

// Something that turns pages in one direction and only wants drags along that direction.
class PageSnap {
public:
    virtual ScrollDirection pageDirection() const = 0;

protected:
    ~PageSnap() = default;
};

// Decides once in each drag whether the player moves across or up and down, and lets only the scroll views of that
// direction follow. Other drag handlers get every drag that is longer than a slip of the finger.
class ScrollKeeper : public DragRelay {
public:
    ScrollDirection currentScrollDirection = ScrollDirection::NONE;

    void dragBegan(PointerEvent& event) override;
    void dragged(PointerEvent& event) override;
    void dragEnded(PointerEvent& event) override;
    static void describe(auto& f) { f.optional("passTo", &ScrollKeeper::passTo); }

private:
    static ScrollDirection directionOf(Vec2 way);
    bool follows(const DragHandler& handler) const;
    Vec2 startingPosition{0};
    bool dragging = false;
};

enum class Gesture { SWIPE_UP, SWIPE_RIGHT, SWIPE_DOWN, SWIPE_LEFT };

// Reports quick drags, at most one in each drag. A drag that comes while input is locked is lost.
class GestureProcessor : public DragRelay {
public:
    Event<Gesture> onGesture;
    float gestureVelocityThreshold = 1000;  // units a second, smoothed

    void dragBegan(PointerEvent& event) override;
    void dragged(PointerEvent& event) override;
    void dragEnded(PointerEvent& event) override;
    void update() override;
    static void describe(Fields<GestureProcessor>& f);

    // None for a velocity between the directions, and none when it points exactly to the right.
    static std::optional<Gesture> gestureOf(Vec2 velocity);

private:
    Vec2 previousPosition{0}, currentPosition{0}, velocity{0};
    bool dragging = false;
};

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
