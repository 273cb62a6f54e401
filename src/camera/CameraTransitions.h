#pragma once
#include <functional>

#include "engine/async/Promise.h"
#include "engine/picture/VirtualCamera.h"
#include "engine/tween/Tween.h"

namespace Game {

using namespace engine;

// Fades to black and back between two views that have nothing to do with each other. Each promise resolves when the
// change is over, also when another one has taken its place, and at once when there is nothing to change.
struct CameraFade {
    static constexpr float FADE_TIME = 0.45f;  // seconds

    enum class From { asItIs, black };  // the second: black at once, and from there

    static Promise<> fadeToBlack();
    static Promise<> fadeFromBlack(From from = From::asItIs);
    // Ends the black when the code that asked for it has gone without showing the next view.
    static void undo();
};

// Leads a camera to another view: on a bow around what both show, or straight back over what lies behind it. One move
// at a time.
class CameraTransitions {
public:
    using Show = std::function<void(const CameraPose&)>;
    explicit CameraTransitions(Object& owner) : owner(owner) {}  // with which a move ends

    // Ends exactly at `to`. Resolves on arrival; rejects when it is killed. A running one is killed.
    Promise<> lead(const CameraPose& from, const CameraPose& to, const Vec3& around, float aspect, float seconds,
                   Show show);
    void kill();  // the camera stays where it is
    bool isRunning() const { return arrival.has_value(); }

private:
    Object& owner;
    Tween move;
    std::optional<Promise<>> arrival;
};

}
