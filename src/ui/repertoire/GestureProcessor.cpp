/*
 * Turns drags into swipes while handing the drag events on through pass(). The handlers just note
 * the finger's position; update() derives a smoothed velocity from it once a frame and reports a
 * gesture when that is fast enough and points clearly in one direction.
 */
#include "ui/repertoire/GestureProcessor.h"

#include "engine/math/Functions.h"
#include "engine/world/World.h"
#include "ui/views/InputLocks.h"

namespace Game {

namespace {
const ComponentClass<GestureProcessor> gestureProcessorClass("GestureProcessor");
constexpr float smoothing = 10;  // share of the way to the finger's speed that is taken in a second, at most 1
}

void GestureProcessor::describe(Fields<GestureProcessor>& f) {
    f.optional("passTo", &GestureProcessor::passTo);
    f.optional("gestureVelocityThreshold", &GestureProcessor::gestureVelocityThreshold);
    f.event("onGesture", &GestureProcessor::onGesture);
}

void GestureProcessor::dragBegan(PointerEvent& event) {
    dragging = true;
    // Both positions start equal, so the jump from the last drag's end does not count as movement.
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

std::optional<Gesture> GestureProcessor::gestureOf(Vec2 velocity) {
    float angle = arcTangent2(velocity.y, velocity.x) * toDegrees, width = std::abs(angle);
    // Right, up and down accept 10 degrees to either side, left accepts 20. A velocity of (1000,
    // 100) lies at about 6 degrees and is a swipe to the right; (500, 500) lies at 45 and is none.
    if (angle != 0 && width < 10) return Gesture::SWIPE_RIGHT;
    if (angle > 80 && angle < 100) return Gesture::SWIPE_UP;
    if (angle > -100 && angle < -80) return Gesture::SWIPE_DOWN;
    if (width > 160) return Gesture::SWIPE_LEFT;
    return {};
}

void GestureProcessor::update() {
    Vec2 before = std::exchange(previousPosition, currentPosition);
    float seconds = world().time.realDelta;
    if (!dragging || before == currentPosition || seconds <= 0) return;
    // At 60 frames a second each frame takes a sixth of the difference. A finger at a steady 3000
    // units a second brings the velocity from 0 to 500, 917 and 1264, so the default threshold of
    // 1000 is passed in the third frame.
    velocity = mix(velocity, (currentPosition - before) / seconds, std::min(1.0f, seconds * smoothing));
    if (glm::length(velocity) <= gestureVelocityThreshold) return;
    auto gesture = gestureOf(velocity);
    if (!gesture) return;
    // Cleared before the lock is checked, so a swipe made under a lock is used up and not reported
    // later in the same drag.
    dragging = false;
    if (!world().part<InputLocks>().isLocked()) onGesture(*gesture);
}

}
