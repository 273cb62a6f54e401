#pragma once
#include "core/services/SceneBehaviourSingleton.h"
#include "engine/async/Background.h"

namespace Game {

// Waits in real time, so the game's time scale does not matter. A wait only begins in the frame after the call, so
// `WaitFor(0)` resolves in the second frame. Until then it can be cancelled without a trace.
class AutoPromiseTimer : public SceneBehaviourSingleton<AutoPromiseTimer> {
public:
    struct TimeData {
        float elapsedTime = 0;  // seconds since the wait began
        float deltaTime = 0;
        int elapsedUpdates = 0;
    };
    using Predicate = std::function<bool(const TimeData&)>;

    Promise<> WaitFor(float seconds);
    Promise<> WaitUntil(Predicate isOver);
    Promise<> WaitWhile(Predicate goesOn);
    // After this the promise never settles. False if it is no wait of this timer, or is over.
    bool Cancel(const Promise<>& wait);

    void update() override;

private:
    struct Wait {
        Promise<> promise;
        Predicate isOver;
        TimeData time;
        bool hasBegun = false, isDone = false;
    };
    std::vector<std::shared_ptr<Wait>> waits;  // in the order of their calls
    std::optional<double> previousTotalTime;   // seconds; a double, as the clock may have run for months
};

// Does work on another thread that is too slow for a frame. The promise settles on the main thread, in a later frame.
class TaskManager : public SceneBehaviourSingleton<TaskManager> {
public:
    template <class F>
    auto submitTask(F action) {
        return inBackground(world(), std::move(action));
    }
    void invokeOnLoomThread(std::function<void()> action) { world().post(std::move(action)); }  // from any thread
};

}
