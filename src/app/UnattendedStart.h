#pragma once
#include "ui/views/UIView.h"

namespace Game {

// A start that nobody looks at: without a display, or in a test. On some days something waits for the player before
// there is anything to play, such as a greeting. This closes it with the back key, as the player would.
class UnattendedStart {
public:
    // Waiting: behind a window that no key closes, such as a maintenance or terms to accept.
    enum class State { UnderWay, Waiting, Over };
    State look();  // call this after each frame

private:
    Ref<UIView> window;
    double since = 0;  // on the world's clock
    int keys = 0;      // that it got
};

}
