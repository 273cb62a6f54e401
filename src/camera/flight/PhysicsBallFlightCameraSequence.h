#pragma once
#include "camera/GolfCameraSequence.h"

namespace Game {

// Chases a ball that rolls by the laws of mini golf. When it has stopped, swings around it until the hole lies ahead;
// done then.
class PhysicsBallFlightCameraSequence final : public GolfCameraSequence {
public:
    void Setup() override;
    void Play() override { ownCamera->depth = 0; }
    void lateUpdate() override;

private:
    enum class State { FollowBall, AlignWithHole, Idle };
    void turnToHole();

    State state = State::Idle;
    float left = 0, whole = 0;  // degrees to turn
};

}
