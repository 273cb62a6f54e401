#pragma once
#include "physics/finders/GolferBase.h"
#include "physics/finders/ShotFinder.h"
#include "play/input/Golfer.h"

namespace Game {

// Tries out shots for a golfer that the computer plays: with the same clubs, and a ball that nobody sees. It lives for
// one search; when it is removed, a search that is still running ends too.
class HiddenGolfer final : public Golfer {
public:
    // Makes one where the visible golfer's ball lies, below that golfer's node.
    static HiddenGolfer& standInFor(const Golfer& visible);

    void cleanup() override { node().destroy(); }         // the bag belongs to the visible golfer
    void created() override { InGamePlayer::created(); }  // without avatar and aiming aids
};

// What the simulations of a computer golfer share: they ask for a search, play the shot that it found with the golfer's
// ball, and record it.
class CPUGolferSim : public Object {
protected:
    // Puts the shot that the search found into `simToUse`, or else the best one it had. There is none when the search
    // had nothing, or when another hole was loaded, which silences all searches.
    Routine takeAnswer(SimulationManager::FoundShot search);
    void simulateAsSetUp();  // the shot towards the present aim, with the power that carries it there
    void simulate();         // the shot as it is
    BallSimulationShotData playShot(std::shared_ptr<ShotContext> context);  // `simToUse`, with the golfer's ball
    void letBallRest(const BallSimulationShotData& shot);                   // where it came to lie

    Ref<Golfer> golfer;  // none when idle
    std::shared_ptr<BallSimulation> simToUse;
    bool wasFound = false;  // false: `simToUse` is only the best that the search had
    bool wasCancelled = false;
};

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

// Plays a whole hole ahead of time so that the ball drops with a planned stroke. Early shots go far enough to keep to
// the plan, spare strokes go past the cup, and the last one goes in.
class CPUGolferSimToScore final : public CPUGolferSim {
public:
    // Seconds. The whole hole is thought out in real time, since somebody waits for it: a device that needs so long gets
    // a few tries for each shot that is left.
    static constexpr float MAX_OVERALL_THINK_TIME = 40, MAX_SHOT_THINKING_TIME = 2, leastThinkingTime = 0.25f;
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

    bool isCredibleMiss() const;
    Vec3 getWastedPuttTarget(bool isNextWasted) const;
    Vec3 getRandomPositionFromHole(float min, float max) const;
    Vec3 getRandomAimPosition(bool onGreenOnly, float min, float max) const;

    Duration durationAllowedForShot() const;

    std::shared_ptr<ShotContext> plan;
    Answer succeeded, failed;
    Shots shots;
    Instant startTime;
    RoutineList routines;  // last: it ends first
};

}
