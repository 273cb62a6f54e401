#pragma once
#include "play/computer/CPUGolferSim.h"
#include "play/computer/HiddenGolfer.h"

namespace Game {

// One shot played as a person would: when the ball rests, after some thought, and as well as the rule of the context
// allows.
class CPUGolferTurn final : public CPUGolferSim {
public:
    static constexpr int MAX_SINK_SHOT_TIME = 2;  // seconds
    static constexpr int mostAttempts = 3;        // at a shot that must miss and drops

    // Resolves when the shot is being simulated; never after a stop.
    Promise<> takeShotWhenReady(const ShotContext& context, Golfer& visibleGolfer);
    void stop();

    static void publishShot(Golfer& golfer);  // taken, and simulated to its end

private:
    Routine takeShot(ShotContext context, Promise<> isTaken);
    Routine determineNextShot(ShotContext context);
    Routine findArc();
    Routine attemptShot(ShotContext context);

    Ref<Golfer> visible;
    RoutineList routines;  // last: it ends first
};

}
