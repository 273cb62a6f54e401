#pragma once
#include <filesystem>

#include "engine/input/InputEvent.h"
#include "engine/object/Event.h"

union SDL_Event;

namespace engine {

class World;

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
        static void describe(Fields<Recorded>& f);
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
