#pragma once
#include "play/states/GolfGameState.h"

namespace Game {

// A computer golfer's turn as players see it: a message, and a camera on the ball. CPUGolferController decides
// what the golfer plays.
class AIGolferState : public GolfGameState {
public:
    void onEnterState() override;

protected:
    void load() override;
    void loadCameras();  // the camera made first films every turn
    virtual GolfCameraSequence* makeCamera() = 0;
};

class AIGolferAimState final : public AIGolferState {
protected:
    GolfCameraSequence* makeCamera() override;
};

class AIGolferBallFlightState final : public AIGolferState {
protected:
    GolfCameraSequence* makeCamera() override;
};

}
