#pragma once
#include "camera/flight/TappableCameraSequence.h"

namespace Game {

// Flies down with the ball, behind and above it: first over the ground below, then towards where the ball goes.
class DescentFollowCameraSequence final : public TappableCameraSequence {
public:
    void Setup() override;
    void Play() override { goLive(Start::cut); }
    void created() override;

private:
    void lookAhead();
};

}
