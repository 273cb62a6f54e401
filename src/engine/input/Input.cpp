/*
 * Brings input from outside and from recordings into one path: both end in Input::handle, which
 * updates the pointers in `down`, records the event if asked to, and then tells the listeners.
 * Pushed events wait for a post to the world, while played ones are handled by a step that posts
 * itself again until none are left. Pointers that went up stay until a later frame, when sweep
 * removes them.
 */
#include "engine/input/Input.h"

#include "engine/world/World.h"

namespace engine {

void InputEvent::describe(Fields<InputEvent>& f) {
    f("kind", &InputEvent::kind);
    f("pointer", &InputEvent::pointer);
    f("button", &InputEvent::button);
    f("position", &InputEvent::position);
    f("wheel", &InputEvent::wheel);
    f("key", &InputEvent::key);
    f("text", &InputEvent::text);
    f.optional("age", &InputEvent::age);
}

void Input::push(InputEvent event) {
    // One post serves all that gather until it runs.
    if (waiting.empty()) world.post([this] { handleAll(); });
    waiting.push_back(std::move(event));
}

void Input::handleAll() {
    // The list is emptied first, so an event pushed by a listener goes into a new one, with its
    // own post.
    for (auto& event : std::exchange(waiting, {})) handle(event);
}

void Input::handle(const InputEvent& event) {
    sweep();
    auto pointer = std::ranges::find(down, event.pointer, &Pointer::id);
    const bool isOpen = pointer != down.end() && pointer->upFrame < 0;
    if (isOpen && event.kind == InputKind::PointerDown && event.button == 0) {
        InputEvent lost = event;  // the button was let go while another window had the mouse
        lost.kind = InputKind::PointerCancel;
        lost.position = pointer->position;
        // This sets `upFrame`, so the second call finds the pointer closed and does not come here
        // again. Both calls record their event, so a recording holds the cancel too.
        handle(lost);
        return handle(event);
    }
    if (recording) recording->push_back({int(world.time.frame - recordingStart), event});
    const double happenedAt = world.time.real - event.age;
    switch (event.kind) {
        case InputKind::PointerDown:
            // Other buttons make no pointer, but listeners still hear of them.
            if (event.button != 0) break;
            if (pointer != down.end()) down.erase(pointer);
            down.push_back({event.pointer, event.position, event.position, Vec2(0), world.time.frame, -1, -1,
                            world.time.real, happenedAt});
            break;
        case InputKind::PointerMove:
        case InputKind::PointerUp:
        case InputKind::PointerCancel:
            if (!isOpen) break;
            // The first event of a frame starts the sum afresh: moves of 3 and 4 pixels in one
            // frame give 7.
            if (std::exchange(pointer->moveFrame, world.time.frame) != world.time.frame) pointer->moved = Vec2(0);
            pointer->moved += event.position - pointer->position;
            pointer->position = event.position;
            pointer->lastTime = happenedAt;
            // Letting go of another button moves the pointer but leaves it down.
            if (event.kind != InputKind::PointerMove && event.button == 0) pointer->upFrame = world.time.frame;
            break;
        default: break;
    }
    happened(event);
}

void Input::sweep() {
    std::erase_if(
        down, [this](const Pointer& pointer) { return pointer.upFrame >= 0 && pointer.upFrame < world.time.frame; });
}

const std::vector<Input::Pointer>& Input::pointers() {
    sweep();
    // A pointer without an event in this frame still has the movement of an earlier one.
    for (auto& pointer : down)
        if (pointer.moveFrame != world.time.frame) pointer.moved = Vec2(0);
    return down;
}
bool Input::isAnyDown() {
    return std::ranges::any_of(pointers(), [](const Pointer& pointer) { return pointer.upFrame < 0; });
}
bool Input::wentDown(const Pointer& pointer) const { return pointer.downFrame == world.time.frame; }
bool Input::wentUp(const Pointer& pointer) const { return pointer.upFrame == world.time.frame; }

void Input::startRecording() {
    recording.emplace();
    // With a start called in frame 100, an event in frame 103 is recorded as 2. Played from frame
    // 500, it comes in frame 503.
    recordingStart = world.time.frame + 1;
}

void Input::play(Recording events) {
    bool wasPlaying = isPlaying();
    played.assign(events.begin(), events.end());
    playStart = world.time.frame + 1;
    // While events are still left a step comes anyway, so this call just replaces them.
    if (!wasPlaying && isPlaying()) world.post([this] { playStep(); });
}

void Input::playStep() {
    while (!played.empty() && played.front().frame <= world.time.frame - playStart) {
        // Taken out before it is handled, as a listener may call play and replace the list.
        InputEvent event = std::move(played.front().event);
        played.pop_front();
        handle(event);
    }
    if (isPlaying()) world.post([this] { playStep(); });
}

}
