#pragma once
#include "camera/flight/ShotPartsCameraSequence.h"

namespace Game {

// The ball leaves: seen from beside where the last camera stood, nearer and nearer as it flies away. Over when it comes
// down or has touched something.
class TeeFOVCameraSequence final : public ShotPartCameraSequence {
public:
    void Setup() override;
    void Play() override { goLiveHere(); }
    void created() override;

private:
    bool isOver() override;
    void focusOnBall();
    Vec3 besideWay() const;
    void stepAside(float delta);

    Vec3 startBallPos;
    Vec3 start, beside;           // of the eye, which goes from the one to the other
    float going = 0;              // seconds since it has set off
    float time = 0;               // seconds since Setup
    float hidden = 0;             // seconds for which the ball has been behind the ground
    std::optional<float> giveUp;  // when a ball that hardly moves ends it
};

}
