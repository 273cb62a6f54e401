#pragma once
#include "play/computer/CPUGolferSim.h"

namespace Game {

// One shot that comes to rest as far from the cup as the context asks, for holes that the nearest ball wins.
class CPUGolferSimToDistance final : public CPUGolferSim {
public:
    static constexpr int MAX_SHOT_THINKING_TIME = 2;  // seconds

    // None when another hole was loaded meanwhile.
    using Answer = std::function<void(const std::optional<BallSimulationShotData>&)>;

    // One of the two is called, also with a shot that missed the window. Asked again meanwhile, only the new search
    // answers.
    void execute(const ShotContext& shotContext, Golfer& golfer, Answer successCB, Answer failCB);
    void stopSimulations();  // without an answer

private:
    Routine findShot(std::shared_ptr<ShotContext> context);
    bool isUsable() const;

    Answer succeeded, failed;
    RoutineList routines;  // last: it ends first
};

}
