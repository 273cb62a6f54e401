#pragma once
#include "camera/GolfCameraSequence.h"

namespace Game {

// Circles the hole behind the results, until the next cut. It is never done.
class MatchResultsCameraSequence final : public GolfCameraSequence {
public:
    std::optional<float> overrideDistanceFromHole;  // feet; otherwise 50

    void Setup() override;
    void Play() override {}
    void update() override;

private:
    void circle(float angle);
    Vec3 place;  // on the circle; the eye may stand higher
    bool rotate = false;
};

}
