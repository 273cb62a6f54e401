#pragma once
#include "core/tasks/AutoPromiseTimer.h"

namespace Game {

constexpr float longestWait = 3;  // seconds; what the network has not brought by then shows another time

// Resolves when the work is done or has failed, and in any case soon enough not to hold the player up.
inline Promise<> inTime(const Promise<>& work) {
    const Promise<> done = work.ifPossible();
    auto* timer = AutoPromiseTimer::instance();
    return timer ? firstOf<void>({done, timer->WaitFor(longestWait)}) : done;
}

}
