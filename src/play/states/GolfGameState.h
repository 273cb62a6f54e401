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
    Node* ownerNode() const;        // below which the state's interface stands

    // Films the state's golfer from here on. `whenDone` is called once, when the sequence has reported its end and the
    // state still listens; at once when there is no such sequence.
    void startCamera(GolfCameraSequence* sequence, std::function<void()> whenDone);
    void leaveCamera();   // it films on, for the next state
    void cancelCamera();  // and is forgotten

    Ref<CourseManager> courseMgr;
    Ref<GolfCameraManager> cameraMgr;
    Ref<Golfer> golfer;
    Ref<Ball> ball;
    Ref<GolfCameraSequence> cameraSequence;  // the one that the state is running, or none
};

}
