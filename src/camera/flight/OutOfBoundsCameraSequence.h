#pragma once
#include "camera/flight/ShotVirtualCameraSequence.h"

namespace Game {

// Looks after a ball that is lost, from where the last camera stood, until its result is known.
class OutOfBoundsCameraSequence final : public ShotPartCameraSequence {
public:
    void Setup() override;
    void Play() override;

private:
    bool isOver() override { return !ball->isBallInMotion(); }
    void HandleOnShotResultsComplete(HoleResult, const ResultData&) override { complete(); }
};

}
