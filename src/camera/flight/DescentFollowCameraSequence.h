#pragma once
#include "camera/flight/TappableCameraSequence.h"

namespace Game {

// Flies down with the ball, behind and above it.
class DescentFollowCameraSequence final : public TappableCameraSequence {
public:
    void Setup() override;
    void Play() override { goLive(Start::cut); }
};

}
