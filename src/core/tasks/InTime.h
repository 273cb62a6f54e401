#pragma once
#include "core/tasks/TaskManager.h"

namespace Game {

// For what a screen can open without, such as a name or a picture: resolves when the work is done or has failed, and at
// the latest after so many seconds. The work goes on.
inline Promise<> inTime(const Promise<>& work, float longest = 1) {
    const Promise<> done = work.ifPossible();
    auto* timer = AutoPromiseTimer::instance();
    return timer ? firstOf<void>({done, timer->WaitFor(longest)}) : done;
}

}
