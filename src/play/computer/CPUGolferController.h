#pragma once
#include "play/computer/CPUGolferSim.h"
#include "play/input/SwingEvents.h"
#include "play/states/GolfGameState.h"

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

// What a computer golfer knows about its opponent on this hole.
struct OpponentContext {
    int shotNumber = 0;
    bool sunkBall = false;
    std::optional<TerrainType> terrainUnderBall;  // where the opponent's ball lies; none while it moves
    std::optional<Instant> ballStopTime;
};

// Lets the computer play for the golfer on its node. This class only plans: a hidden golfer tries out the shots, and
// the listeners launch the ball that players see. With the same seed of the world it plans the same shots.
class CPUGolferController : public Component {
public:
    Ref<Golfer> golfer;
    Ref<HiddenGolfer> simGolfer;  // only while it plans
    OpponentContext opponentContext;

    // Plans the whole hole in a given number of strokes, or one shot to a given distance. Either callback may be
    // missing. A new call ends the one before, which then gets no answer.
    void simulateToScore(std::shared_ptr<ShotContext> shotContext, CPUGolferSimToScore::Answer successCB,
                         CPUGolferSimToScore::Answer failCB);
    void simulateToDistance(const ShotContext& shotContext, CPUGolferSimToDistance::Answer successCB,
                            CPUGolferSimToDistance::Answer failCB);
    // Plays one shot, once the ball rests and the golfer has seemed to think for long enough. Resolves when the
    // simulation of the shot begins; a GolferTookShotEvent and a GolfersBallSimCompleteEvent tell its end. Never
    // resolves after a stop.
    Promise<> takeShotWhenReady(const ShotContext& shotContext);

    void reset() { opponentContext = {}; }  // for another hole
    void stopPlayingHole();

    void created() override;
    void destroyed() override { stopPlayingHole(); }

private:
    HiddenGolfer& beginThought();
    void noteShot(const GolferTookShotEvent& event);
    void noteBallAtRest(const GolfersBallSimCompleteEvent& event);

    CPUGolferSimToScore cpuSimToScore;
    CPUGolferSimToDistance cpuSimToDistance;
    CPUGolferTurn turn;
};

// A computer golfer's turn as players see it: a message, and a camera on the ball. CPUGolferController decides
// what the golfer plays.
class AIGolferState : public GolfGameState {
public:
    void onEnterState() override;

protected:
    void load() override;
    void loadCameras();  // the camera made first films every turn
    virtual GolfCameraSequence* makeCamera() = 0;
};

class AIGolferAimState final : public AIGolferState {
protected:
    GolfCameraSequence* makeCamera() override;
};

class AIGolferBallFlightState final : public AIGolferState {
protected:
    GolfCameraSequence* makeCamera() override;
};

}
