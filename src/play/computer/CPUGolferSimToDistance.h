#pragma once
#include "play/computer/CPUGolferSim.h"

namespace Game {

// Plans one shot that comes to rest as far from the cup as the context asks. Used on holes that the nearest ball wins.
class CPUGolferSimToDistance final : public CPUGolferSim {
public:
    static constexpr int MAX_SHOT_THINKING_TIME = 2;  // seconds

    // None when another hole was loaded meanwhile.
    using Answer = std::function<void(const std::optional<BallSimulationShotData>&)>;

    // Calls one of the two, even when the shot missed the asked range. If it is called again meanwhile, only the
    // new search answers.
    void execute(const ShotContext& shotContext, Golfer& golfer, Answer successCB, Answer failCB);
    void stopSimulations();  // without an answer

private:
    Routine findShot(std::shared_ptr<ShotContext> context);
    bool isUsable() const;

    Answer succeeded, failed;
    RoutineList routines;  // last: it ends first
};

}
