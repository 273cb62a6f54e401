#pragma once
#include "camera/flight/ShotVirtualCameraSequence.h"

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

}
