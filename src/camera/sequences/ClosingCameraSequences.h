#pragma once
#include "camera/GolfCameraSequence.h"

// What is seen when a hole is over.
namespace Game {

// Holds the last view for two seconds. At their end the screen turns black, so that nobody sees an empty picture.
class FadeOutCameraSequence final : public GolfCameraSequence {
public:
    void Setup() override;
    void Play() override {}
    void cancelSequence() override;
};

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
