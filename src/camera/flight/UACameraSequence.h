#pragma once
#include "camera/flight/ShotVirtualCameraSequence.h"

namespace Game {

// The whole shot from beside the ball, for trying out: with the offset and damping that the camera manager is given.
// Over when the ball rests.
class UACameraSequence final : public ShotPartCameraSequence {
public:
    void Setup() override;
    void Play() override { goLive(Start::cut); }

private:
    bool isOver() override;
    float leftToDrift = 0;  // feet
    bool hasLeft = false;
};

}
