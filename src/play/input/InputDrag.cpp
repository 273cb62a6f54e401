/*
 * Turns the raw pointers into one drag with a beginning, updates and an end. Input events come
 * between updates and only note a press or pass on movements; update then compares the pointers
 * with what was noted and sends the drag's events. The finger is known by its id and the frame in
 * which it went down, kept in press from the beginning of a drag until its end event has been
 * sent. AimingInput adds a drag and a reader for two fingers to its node and switches both
 * together.
 */
#include "play/input/InputDrag.h"

#include "engine/interface/PointerInput.h"
#include "engine/picture/Scenery.h"
#include "engine/world/World.h"

namespace Game {

static const ComponentClass<InputDrag> inputDragClass("InputDrag");

void InputDrag::created() {
    world().part<Input>().happened.subscribe(this, [this](const InputEvent& event) {
        if (!dragging) return notePress(event);
        if (event.pointer != press.pointer) return;
        if (event.kind == InputKind::PointerCancel) takenAway = true;
        // The age is taken off to get the time of the movement itself: one handled at 10.000
        // seconds with an age of 0.004 counts as 9.996.
        if (event.kind == InputKind::PointerMove) onMoved(fromBottom(event.position), world().time.real - event.age);
    });
}

// The conditions are asked at the moment of the press: a click may open or close what they look at.
void InputDrag::notePress(const InputEvent& event) {
    // A press that was taken away must not start a drag in the next update.
    if (event.kind == InputKind::PointerCancel && event.pointer == newPress.pointer) newPress = {};
    if (event.kind != InputKind::PointerDown || event.button != 0 || !isActive() || blockingUI || inReplayMode) return;
    if (!conditionsDelegate || conditionsDelegate()) newPress = {event.pointer, world().time.frame};
}

const Input::Pointer* InputDrag::finger() const {
    auto& pointers = world().part<Input>().pointers();  // in the order in which they came
    auto found = pointers.begin();
    if (press.pointer >= 0)
        found = std::ranges::find_if(pointers, [this](const Input::Pointer& pointer) {
            // The id alone is not enough, since it may come again with a later press.
            return pointer.id == press.pointer && pointer.downFrame == press.frame;
        });
    return found == pointers.end() ? nullptr : &*found;
}

// With a screen 1000 pixels high, 300 from the top becomes 700 from the bottom.
Vec2 InputDrag::fromBottom(Vec2 place) const { return {place.x, world().part<Scenery>().screenSize().y - place.y}; }
std::optional<Vec2> InputDrag::getMousePosition() const {
    const Input::Pointer* pointer = finger();
    return pointer ? std::optional(fromBottom(pointer->position)) : std::nullopt;
}
std::optional<Vec2> InputDrag::getPressPosition() const {
    const Input::Pointer* pointer = finger();
    return pointer ? std::optional(fromBottom(pointer->start)) : std::nullopt;
}
double InputDrag::secondsDown() const {
    const Input::Pointer* pointer = finger();
    return pointer ? world().time.real - pointer->downTime : 0;
}
double InputDrag::secondsSinceLast() const {
    const Input::Pointer* pointer = finger();
    return pointer ? world().time.real - pointer->lastTime : 0;
}

bool InputDrag::isMouseDown() const {
    if (inReplayMode) return dragging;
    const Input::Pointer* pointer = finger();
    // A pointer can still be in the list after it was lifted; upFrame is below 0 as long as it is
    // down.
    return pointer && pointer->upFrame < 0;
}

bool InputDrag::isOverUI() const {
    const Input::Pointer* pointer = finger();
    return pointer && world().part<PointerInput>().nodeAt(pointer->position, pointer->id);
}

bool InputDrag::isOn(const Node& target, Vec2 place) const {
    const Node* hit = world().part<PointerInput>().nodeAt(place);
    return hit && hit->isInside(target);
}
bool InputDrag::isOverSceneNode(const Node& target) const {
    const Input::Pointer* pointer = finger();
    return pointer && isOn(target, pointer->position);
}
bool InputDrag::hasBegunOn(const Node& target) const {
    const Input::Pointer* pointer = finger();
    return pointer && isOn(target, pointer->start);
}

void InputDrag::setIsDragging(bool isDragging) {
    dragging = isDragging;
    press = {};
}

void InputDrag::update() {
    if (dragging && isMouseDown()) return onDragUpdatedEvent();
    if (dragging) end();  // and goes on: the next press may have come within the same frame
    const bool isDown = isMouseDown();
    const Input::Pointer* pointer = finger();
    const Press found = pointer ? Press{pointer->id, pointer->downFrame} : Press();
    // A tap that came and went between two updates. It still begins a drag if notePress accepted
    // that very press.
    const bool isOver = !isDown && pointer && found == newPress;
    // Forgotten in each update, so an old tap cannot begin a drag later.
    newPress = {};
    // A finger that is still down needs no noted press: it may begin in a later frame, once the
    // conditions hold and it has left the interface.
    if (!(isDown || isOver) || (conditionsDelegate && !conditionsDelegate()) || (blockingUI && isOverUI())) return;
    // Set before the event, so that listeners who ask for the finger get this one.
    press = found;
    dragging = true;
    takenAway = false;
    onDragBeginEvent();
    // A listener may already have ended the drag through reset; then no second end is sent.
    if (isOver && dragging) end();
}

void InputDrag::end() {
    // Cleared before the event, so a reset called by a listener does nothing.
    dragging = false;
    onDragEndEvent();
    press = {};  // only now: listeners still ask where the finger was
}

void InputDrag::reset() {
    if (!dragging) return;
    // Set before end, so that listeners of the end event can already ask wasTakenAway.
    takenAway = true;
    end();
}

// Gaining the focus ends a drag as well as losing it.
void InputDrag::applicationFocused(bool) {
    if (isActive()) reset();
}
void InputDrag::applicationPaused(bool) {
    if (isActive()) reset();
}

void AimingInput::created() {
    drag = node().add<InputDrag>();
    panZoomRotate = node().add<InputPanZoomRotate>();
}

void AimingInput::destroyed() {
    if (drag) drag->destroy();
    if (panZoomRotate) panZoomRotate->destroy();
}

void AimingInput::setReading(bool isReading) {
    if (drag) {
        // Must come before the switch: the running drag gets its end event here, and wasTakenAway
        // tells that the player did not let go.
        drag->reset();
        drag->setEnabled(isReading);
    }
    if (panZoomRotate) panZoomRotate->setEnabled(isReading);
}

}
