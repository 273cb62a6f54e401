/*
 * Sorts drags by direction, finds swipes in them, and reports them from a scroll view. The two
 * relays hand the start and end of a drag on through pass without a choice; ScrollKeeper filters
 * only the moves in between. GestureProcessor merely notes positions in its drag methods and does
 * its reckoning in update, once a frame.
 */
#include "ui/repertoire/Drags.h"

#include "engine/interface/PointerInput.h"
#include "engine/interface/ScrollView.h"
#include "engine/math/Functions.h"
#include "engine/world/World.h"
#include "ui/views/InputLockManager.h"

namespace Game {

const ComponentClass<ScrollKeeper> scrollKeeperClass("ScrollKeeper");
const ComponentClass<GestureProcessor> gestureProcessorClass("GestureProcessor");
const ComponentClass<UIScrollRect> uiScrollRectClass("UIScrollRect");

void ScrollKeeper::dragBegan(PointerEvent& event) {
    currentScrollDirection = ScrollDirection::NONE;
    dragging = true;
    startingPosition = local(event);
    pass(&DragHandler::dragBegan, event);
}

// In the narrow band between the two directions nothing is decided yet.
ScrollDirection ScrollKeeper::directionOf(Vec2 way) {
    // Taking the absolute value makes up and down the same. A way of (100, 30) lies at about 17
    // degrees and is HORIZONTAL, (30, 100) at about 73 is VERTICAL, and (100, 100) at 45 stays
    // undecided.
    float angle = std::abs(arcTangent2(way.y, way.x) * toDegrees);
    if (angle <= 40) return ScrollDirection::HORIZONTAL;
    if (angle >= 50 && angle <= 140) return ScrollDirection::VERTICAL;
    return angle >= 140 ? ScrollDirection::HORIZONTAL : ScrollDirection::NONE;
}

void ScrollKeeper::dragged(PointerEvent& event) {
    // A move without a start before it begins the drag here, so that startingPosition belongs to
    // this drag.
    if (!dragging) dragBegan(event);
    if (currentScrollDirection == ScrollDirection::NONE) {
        Vec2 way = startingPosition - local(event);
        if (glm::length(way) < float(world().part<PointerInput>().dragThreshold())) return;
        // Once decided, the direction holds until the drag ends. While it is NONE, each further
        // move tries again from the same starting point.
        currentScrollDirection = directionOf(way);
    }
    for (std::size_t i = 0; i < passTo.size(); ++i)
        if (DragHandler* to = passTo[i].get(); to && follows(*to)) to->dragged(event);
}

// A scroll view with both directions set follows either, but nothing before a direction is
// decided. Handlers that are neither scroll views nor pages take the move even then.
bool ScrollKeeper::follows(const DragHandler& handler) const {
    bool isAcross = currentScrollDirection == ScrollDirection::HORIZONTAL,
         isUpright = currentScrollDirection == ScrollDirection::VERTICAL;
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

static constexpr float smoothing = 10;  // share of the way to the finger's speed that is taken in a second, at most 1

void GestureProcessor::describe(Fields<GestureProcessor>& f) {
    f.optional("passTo", &GestureProcessor::passTo);
    f.optional("gestureVelocityThreshold", &GestureProcessor::gestureVelocityThreshold);
    f.event("onGesture", &GestureProcessor::onGesture);
}

void GestureProcessor::dragBegan(PointerEvent& event) {
    dragging = true;
    // Both are set, so that the jump to the new finger position does not count as movement.
    previousPosition = currentPosition = local(event);
    pass(&DragHandler::dragBegan, event);
}
void GestureProcessor::dragged(PointerEvent& event) {
    currentPosition = local(event);
    pass(&DragHandler::dragged, event);
}
void GestureProcessor::dragEnded(PointerEvent& event) {
    dragging = false;
    pass(&DragHandler::dragEnded, event);
}

// Slanted ways between the ranges give nothing: (1200, 100) at about 5 degrees is SWIPE_RIGHT,
// (-1000, 200) at about 169 is SWIPE_LEFT, (1000, 1000) at 45 is none.
std::optional<Gesture> GestureProcessor::gestureOf(Vec2 velocity) {
    float angle = arcTangent2(velocity.y, velocity.x) * toDegrees, width = std::abs(angle);
    if (angle != 0 && width < 10) return Gesture::SWIPE_RIGHT;
    if (angle > 80 && angle < 100) return Gesture::SWIPE_UP;
    if (angle > -100 && angle < -80) return Gesture::SWIPE_DOWN;
    if (width > 160) return Gesture::SWIPE_LEFT;
    return {};
}

void GestureProcessor::update() {
    // Moved on before the early returns, so that the next frame measures only its own way.
    Vec2 before = std::exchange(previousPosition, currentPosition);
    float seconds = world().time.realDelta;
    if (!dragging || before == currentPosition || seconds <= 0) return;
    // At 0.02 s a frame the share is 0.2. From rest, a finger at 3000 units a second gives 600
    // after one frame and 1080 after two.
    velocity = mix(velocity, (currentPosition - before) / seconds, std::min(1.0f, seconds * smoothing));
    if (glm::length(velocity) <= gestureVelocityThreshold) return;
    auto gesture = gestureOf(velocity);
    if (!gesture) return;
    // Ends the watch for this drag, before the lock is asked, so a locked gesture does not come
    // later. The moves are still passed on, as dragged does not look at this flag.
    dragging = false;
    if (!world().part<InputLocks>().isLocked()) onGesture(*gesture);
}

void UIScrollRect::dragBegan(PointerEvent& event) {
    onDragStart(event);
    ScrollView::dragBegan(event);
}

void UIScrollRect::dragEnded(PointerEvent& event) {
    // Saved over the base call, so that listeners of onDragEnd find the value from before it.
    bool wasHandled = dragHandled;
    ScrollView::dragEnded(event);
    dragHandled = wasHandled;  // set first, as listeners may ask
    onDragEnd(event);
    dragHandled = false;
}

void UIScrollRect::moveOn() {
    if (!isDragHandledExternal) ScrollView::moveOn();
}

}
