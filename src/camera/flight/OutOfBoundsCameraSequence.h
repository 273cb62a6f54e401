#pragma once
#include "camera/flight/ShotVirtualCameraSequence.h"

namespace Game {

// Watches a lost ball from where the last camera stood, until its result is known.
class OutOfBoundsCameraSequence final : public ShotPartCameraSequence {
public:
    void Setup() override;
    void Play() override;

private:
    bool isOver() override { return !ball->isBallInMotion(); }
    void HandleOnShotResultsComplete(HoleResult, const ResultData&) override { complete(); }
};

}
