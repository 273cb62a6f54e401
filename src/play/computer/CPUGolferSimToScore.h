#pragma once
#include "play/computer/CPUGolferSim.h"

namespace Game {

// Plays a whole hole ahead of time so that the ball drops with a planned stroke. Early shots go far enough to keep to
// the plan, spare strokes go past the cup, and the last one goes in.
class CPUGolferSimToScore final : public CPUGolferSim {
public:
    static constexpr float MAX_OVERALL_THINK_TIME = 12, MAX_SHOT_THINKING_TIME = 2;  // seconds
    static constexpr int MAX_STROKES_ALLOWED = 12;
    static constexpr float MAX_DEVIATION_FROM_DIR = 5;  // degrees that an aim lies beside the line to the cup

    // The shots in their order, even if the hole went wrong.
    using Shots = std::vector<BallSimulationShotData>;
    using Answer = std::function<void(const Shots&)>;

    // Calls one of the two callbacks, which may ask for the next hole. `shotContext` is changed when the planned last
    // stroke misses. If another hole is asked for meanwhile, it replaces this one, which then gets no answer.
    void execute(std::shared_ptr<ShotContext> shotContext, Golfer& golfer, Answer callback, Answer failCB);
    void stopSimulations();  // without an answer

private:
    Routine playHole();
    Routine determineNextShotToTake(std::shared_ptr<ShotContext> context);
    Routine findTargetShot(std::shared_ptr<ShotContext> context);
    SimulationManager::FoundShot findShot(const ShotContext& context, float finalClusterRadius);
    void raiseDesiredStrokes();
    void answer(bool isSuccess);

    Vec3 getWastedPuttTarget() const;
    Vec3 getRandomPositionFromHole(float min, float max) const;
    Vec3 getRandomAimPosition(bool onGreenOnly, float min, float max) const;

    float secsRemainingUntilOutOfTime() const;
    Duration durationAllowedForShot() const;

    std::shared_ptr<ShotContext> plan;
    Answer succeeded, failed;
    Shots shots;
    Instant startTime;
    RoutineList routines;  // last: it ends first
};

}
