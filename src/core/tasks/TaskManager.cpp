/*
 * Registers the two scene components and runs the timer's waits. WaitFor and WaitWhile are both
 * phrased as a WaitUntil, which queues a shared Wait and hands out its promise. Each update adds
 * the time step to the waits that have begun, and settles those whose predicate is true or throws.
 * Cancel only marks a wait as done; the next update drops it.
 */
#include "core/tasks/TaskManager.h"

namespace Game {

static const ComponentClass<AutoPromiseTimer> autoPromiseTimerClass("Qorvane.Core.AutoPromiseTimer");
static const ComponentClass<TaskManager> taskManagerClass("Qorvane.Core.CoreLoom.TaskManager");

Promise<> AutoPromiseTimer::WaitFor(float seconds) {
    return WaitUntil([seconds](const TimeData& time) { return time.elapsedTime >= seconds; });
}

Promise<> AutoPromiseTimer::WaitWhile(Predicate goesOn) {
    return WaitUntil([goesOn = std::move(goesOn)](const TimeData& time) { return !goesOn(time); });
}

Promise<> AutoPromiseTimer::WaitUntil(Predicate isOver) {
    waits.push_back(std::make_shared<Wait>(Wait{Promise<>(), std::move(isOver)}));
    return waits.back()->promise;
}

bool AutoPromiseTimer::Cancel(const Promise<>& promise) {
    for (auto& wait : waits)
        if (wait->promise == promise && !wait->isDone) return wait->isDone = true;
    return false;
}

void AutoPromiseTimer::update() {
    double total = world().clock().monotonic();
    if (previousTotalTime) total = std::max(total, *previousTotalTime);
    float step = previousTotalTime ? float(total - *previousTotalTime) : 0;
    previousTotalTime = total;

    auto present = waits;  // a copy, because callbacks may add and cancel waits
    for (auto& wait : present) {
        // The first update of a wait only marks it as begun, so a step that lay partly before the
        // call never counts.
        if (wait->isDone || !std::exchange(wait->hasBegun, true)) continue;
        wait->time.elapsedTime += step;
        wait->time.deltaTime = step;
        ++wait->time.elapsedUpdates;
        try {
            if (!wait->isOver(wait->time)) continue;
            // Marked before resolving, so that a callback which calls Cancel for this wait gets
            // false.
            wait->isDone = true;
            wait->promise.resolve();
        } catch (...) {
            wait->isDone = true;
            wait->promise.reject(Failure::current());
        }
    }
    std::erase_if(waits, [](auto& wait) { return wait->isDone; });
}

}
