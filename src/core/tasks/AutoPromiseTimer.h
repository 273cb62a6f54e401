#pragma once
#include "core/services/SceneBehaviourSingleton.h"

namespace Game {

// Waits on real time, whatever the game's time scale. A wait begins to count one frame after it was asked for, so that
// `WaitFor(0)` resolves in the second frame; until then it can be taken back without a trace.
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
    // The promise then never settles. False when it is no wait of this timer, or is over.
    bool Cancel(const Promise<>& wait);

    void update() override;

private:
    struct Wait {
        Promise<> promise;
        Predicate isOver;
        TimeData time;
        bool hasBegun = false, isDone = false;
    };
    std::vector<std::shared_ptr<Wait>> waits;  // in the order asked for
    std::optional<double> previousTotalTime;   // seconds, of a clock that may have run for months
};

}
