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
    static void describe(Fields<ScrollKeeper>& f);

private:
    static ScrollDirection directionOf(Vec2 way);
    bool follows(const DragHandler& handler) const;
    Vec2 startingPosition{0};
    bool dragging = false;
};

}
