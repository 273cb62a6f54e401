#pragma once
#include "camera/flight/ShotVirtualCameraSequence.h"

namespace Game {

class ShotPartCameraSequence;

// The camera of a full shot. As the ball flies, bounces and rolls, it cuts from one of its parts to the next; at the
// end it celebrates a ball that has dropped. Done when there is nothing more to see.
class BallFlightCameraSequence final : public ShotVirtualCameraSequence {
public:
    void Setup() override;
    void Play() override;
    void Shutdown() override;
    void cancelSequence() override;
    void created() override;

private:
    enum class Phase { filming, over };

    void HandleOnShotResultsComplete(HoleResult result, const ResultData& data) override;
    ShotPartCameraSequence& firstPart() const;
    ShotPartCameraSequence* partAfter(const ShotPartCameraSequence& part) const;  // none: the shot has been seen
    void show(ShotPartCameraSequence& part);
    void partIsDone();
    void endCamSequence();
    bool canUseBallHoleLineupSequence() const { return ball->shotResultsData->bounces->size() > 1; }
    bool isFirstBounceOutOfBounds() const;

    Ref<ShotPartCameraSequence> tee, fairway, descent, lineup, top, outOfBounds, current;
    Phase phase = Phase::over;
    HoleResult holeResult{};
    ResultData resultData;
    Tween farewell;
};

}
