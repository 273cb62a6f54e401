#pragma once
#include "engine/describe/Fields.h"
#include "engine/object/Event.h"

union SDL_Event;

namespace engine {

class World;

// Composing: what an input method has so far of the next text; empty when it gives it up.
enum class InputKind { PointerDown, PointerMove, PointerUp, PointerCancel, Wheel, KeyDown, KeyUp, Text, Composing };
enum class Key {
    None,
    Back,
    Enter,
    Backspace,
    Delete,
    Left,
    Right,
    Up,
    Down,
    Home,
    End,
    Tab,
    Space,
    SelectAll,
    Copy,
    Cut,
    Paste,
    Other
};

// One thing that a finger, a mouse or a keyboard did.
struct InputEvent {
    static constexpr int mouse = 0;  // fingers count from 1, in the order in which they came

    InputKind kind = InputKind::PointerMove;
    int pointer = mouse;
    int button = 0;    // 0 is the primary one; fingers have no other
    Vec2 position{0};  // pixels from the top left
    Vec2 wheel{0};     // notches, up and to the right
    Key key = Key::None;
    std::string text;
    float age = 0;  // seconds that it happened before the frame in which it is handled

    static void describe(Fields<InputEvent>& f);
};

// All input of a game as one stream (`world.part<Input>()`): from the window, from a test, or from a recording. What
// comes between two frames is handled at the start of the next one, in its order.
class Input {
public:
    explicit Input(World& world) : world(world) {}

    void push(InputEvent event);
    // False for events that are not input. The size of the window is in pixels.
    bool take(const SDL_Event& event, Vec2 windowSize);

    Event<const InputEvent&> happened;  // inside the frame

    // Fingers that are down, and the mouse while a button is, as of this frame; also those that went up in it.
    struct Pointer {
        int id = 0;
        Vec2 position{0}, start{0};
        Vec2 moved{0};  // in this frame
        std::int64_t downFrame = 0, upFrame = -1, moveFrame = -1;
        double downTime = 0;  // real time of the world, in that frame
        double lastTime = 0;  // when it last did something, also between two frames
    };
    const std::vector<Pointer>& pointers();
    bool isAnyDown();
    bool wentDown(const Pointer& pointer) const;  // in this frame
    bool wentUp(const Pointer& pointer) const;

    // --- recordings
    struct Recorded {
        int frame = 0;  // since the start of the recording
        InputEvent event;
        static void describe(auto& f) { f("frame", &Recorded::frame), f("event", &Recorded::event); }
    };
    using Recording = std::vector<Recorded>;
    void startRecording();
    Recording stopRecording() { return std::exchange(recording, {}).value_or(Recording{}); }
    void play(Recording recording);  // from the next frame on, beside what else comes
    bool isPlaying() const { return !played.empty(); }

private:
    void handleAll();
    void handle(const InputEvent& event);
    void playStep();
    void sweep();

    World& world;
    std::vector<InputEvent> waiting;
    std::vector<Pointer> down;
    std::optional<Recording> recording;
    std::int64_t recordingStart = 0, playStart = 0;
    std::deque<Recorded> played;
    std::vector<std::pair<std::int64_t, int>> fingers;  // the window's number of a finger, and ours
    float mouseAge = 0;  // of the mouse's next event, where the window system has told it
};

}
