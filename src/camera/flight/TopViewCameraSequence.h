#pragma once
#include "camera/flight/ShotVirtualCameraSequence.h"

namespace Game {

// Backs off until ball and hole are in the picture, with some room around the hole.
class TopViewCameraSequence final : public ShotPartCameraSequence {
public:
    std::optional<Vec3> overrideDirection;   // of the view; otherwise from the ball to the hole
    std::optional<float> overrideMaxRadius;  // feet around the hole; otherwise 15

    void Setup() override;
    void Play() override;

private:
    bool isOver() override { return hasArrived && !brain().activeBlend(); }
    bool hasArrived = false;
};

}
