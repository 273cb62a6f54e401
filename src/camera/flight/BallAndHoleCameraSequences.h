#pragma once
#include "camera/flight/ShotPartsCameraSequence.h"

namespace Game {

// The ball rolls towards the hole: seen from close behind it, on the line to the hole. Over when it rests.
class BallHoleLineupCameraSequence final : public ShotPartCameraSequence {
public:
    void Setup() override;
    void Play() override;
    void created() override;

private:
    bool isOver() override;
    void standBehindBall(float delta);
    Vec3 awayFromHole() const;
    bool canGoThere() const;

    Vec3 side;             // from the ball to the eye, level and of length 1
    float turning = 0;     // degrees a second, around the ball
    bool isStill = false;  // the ball drops
};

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
