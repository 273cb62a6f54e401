#pragma once
#include "play/computer/CPUGolferSimToDistance.h"
#include "play/computer/CPUGolferSimToScore.h"
#include "play/computer/CPUGolferTurn.h"
#include "play/input/GolferEvents.h"

namespace Game {

// What a computer golfer knows of the other one on this hole.
struct OpponentContext {
    int shotNumber = 0;
    bool sunkBall = false;
    std::optional<TerrainType> terrainUnderBall;  // where his ball lies; none while it moves
    std::optional<Instant> ballStopTime;
};

// Lets the computer play for the golfer on its node. It only thinks: a hidden golfer tries the shots, and the ball that
// players see is launched by whoever listens. The same seed of the world thinks the same.
class CPUGolferController : public Component {
public:
    Ref<Golfer> golfer;
    Ref<HiddenGolfer> simGolfer;  // while he thinks
    OpponentContext opponentContext;

    // The whole hole in a planned number of strokes, or one shot to a distance: either callback may be missing. A new
    // thought ends the one before without an answer.
    void simulateToScore(std::shared_ptr<ShotContext> shotContext, CPUGolferSimToScore::Answer successCB,
                         CPUGolferSimToScore::Answer failCB);
    void simulateToDistance(const ShotContext& shotContext, CPUGolferSimToDistance::Answer successCB,
                            CPUGolferSimToDistance::Answer failCB);
    // One shot, when the ball rests and he has thought long enough. Resolves when it is being simulated; the end of
    // that is told by a GolferTookShotEvent and a GolfersBallSimCompleteEvent. Never after a stop.
    Promise<> takeShotWhenReady(const ShotContext& shotContext);

    void reset() { opponentContext = {}; }  // another hole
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

}
