#pragma once
#include "camera/GolfCameraManager.h"
#include "physics/course/CourseManager.h"
#include "play/input/Golfer.h"
#include "play/states/GameState.h"

namespace Game {

// A state on the course: knows whose turn it is, and films it.
class GolfGameState : public GameState {
public:
    virtual void setGolfer(Golfer& newGolfer);  // and his ball
    virtual Golfer* getGolfer() const { return golfer.get(); }
    virtual Ball* getBall() const { return ball.get(); }

protected:
    void internal_load() override;  // the owner's golfer, when it has one

    Ref<CourseManager> courseMgr;
    Ref<GolfCameraManager> cameraMgr;
    Ref<Golfer> golfer;
    Ref<Ball> ball;
    Ref<GolfCameraSequence> cameraSequence;  // the one that the state is running, or none
};

}
