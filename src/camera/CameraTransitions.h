#pragma once
#include <functional>

#include "engine/async/Promise.h"
#include "engine/picture/VirtualCamera.h"
#include "engine/tween/Tween.h"

namespace Game {

using namespace engine;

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
