#pragma once
#include "engine/async/Promise.h"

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

}
