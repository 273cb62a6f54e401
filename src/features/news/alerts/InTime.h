#pragma once
#include "core/tasks/TaskManager.h"

namespace Game {

constexpr float longestWait = 3;  // seconds; what the network has not brought by then is shown another time

// Resolves when the work is done or has failed, or when the player would have to wait too long for it.
inline Promise<> inTime(const Promise<>& work) {
    const Promise<> done = work.ifPossible();
    auto* timer = AutoPromiseTimer::instance();
    return timer ? firstOf<void>({done, timer->WaitFor(longestWait)}) : done;
}

}
