/*
 * Relays drags to the handlers in passTo, but holds them back until the pointer has gone far
 * enough to tell a direction. dragBegan stores the starting point, dragged picks the direction
 * from it and filters the handlers through follows, and dragEnded clears the state for the next
 * drag.
 */
#include "ui/repertoire/ScrollKeeper.h"

#include "engine/interface/PointerInput.h"
#include "engine/interface/ScrollView.h"
#include "engine/math/Functions.h"
#include "engine/world/World.h"

namespace Game {

namespace {
const ComponentClass<ScrollKeeper> scrollKeeperClass("ScrollKeeper");
}

void ScrollKeeper::describe(Fields<ScrollKeeper>& f) { f.optional("passTo", &ScrollKeeper::passTo); }

void ScrollKeeper::dragBegan(PointerEvent& event) {
    currentScrollDirection = ScrollDirection::NONE;
    dragging = true;
    startingPosition = local(event);
    pass(&DragHandler::dragBegan, event);
}

// In the narrow band between the two directions nothing is decided yet.
ScrollDirection ScrollKeeper::directionOf(Vec2 way) {
    // The absolute value treats up and down alike: a way of (30, -40) has an angle of about -53
    // degrees, counts as 53 and is vertical.
    float angle = std::abs(arcTangent2(way.y, way.x) * toDegrees);
    if (angle <= 40) return ScrollDirection::HORIZONTAL;
    if (angle >= 50 && angle <= 140) return ScrollDirection::VERTICAL;
    return angle >= 140 ? ScrollDirection::HORIZONTAL : ScrollDirection::NONE;
}

void ScrollKeeper::dragged(PointerEvent& event) {
    // A drag may arrive without its beginning; the starting point is then taken from this event.
    if (!dragging) dragBegan(event);
    if (currentScrollDirection == ScrollDirection::NONE) {
        Vec2 way = startingPosition - local(event);
        if (glm::length(way) < float(world().part<PointerInput>().dragThreshold())) return;
        // May still be NONE. Scroll views and pages then get nothing, other handlers do, and the
        // next event measures again from the same starting point.
        currentScrollDirection = directionOf(way);
    }
    for (std::size_t i = 0; i < passTo.size(); ++i)
        if (DragHandler* to = passTo[i].get(); to && follows(*to)) to->dragged(event);
}

bool ScrollKeeper::follows(const DragHandler& handler) const {
    bool isAcross = currentScrollDirection == ScrollDirection::HORIZONTAL,
         isUpright = currentScrollDirection == ScrollDirection::VERTICAL;
    // A view that scrolls both ways follows either direction, but none while it is undecided.
    if (auto* scroll = dynamic_cast<const ScrollView*>(&handler))
        return (scroll->horizontal && isAcross) || (scroll->vertical && isUpright);
    if (auto* pages = dynamic_cast<const PageSnap*>(&handler))
        return pages->pageDirection() == ScrollDirection::HORIZONTAL && isAcross;
    return true;
}

void ScrollKeeper::dragEnded(PointerEvent& event) {
    dragging = false;
    currentScrollDirection = ScrollDirection::NONE;
    pass(&DragHandler::dragEnded, event);
}

}
