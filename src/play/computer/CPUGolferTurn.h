#pragma once
#include "play/computer/CPUGolferSim.h"
#include "play/computer/HiddenGolfer.h"

namespace Game {

// Plays one shot as a person would: when the ball rests, after some thought, and as well as the context's rule allows.
class CPUGolferTurn final : public CPUGolferSim {
public:
    static constexpr int MAX_SINK_SHOT_TIME = 2;  // seconds
    static constexpr int mostAttempts = 3;        // at a shot that must miss but drops

    // Resolves when the simulation of the shot begins; never after a stop.
    Promise<> takeShotWhenReady(const ShotContext& context, Golfer& visibleGolfer);
    void stop();

    static void publishShot(Golfer& golfer);  // tells that the shot was taken, and simulated to its end

private:
    Routine takeShot(ShotContext context, Promise<> isTaken);
    Routine determineNextShot(ShotContext context);
    Routine findArc();
    Routine attemptShot(ShotContext context);

    Ref<Golfer> visible;
    RoutineList routines;  // last: it ends first
};

}
