#pragma once
#include "camera/GolfCameraManager.h"
#include "physics/course/CourseManager.h"
#include "play/input/Golfer.h"
#include "play/ui/BaseGameStateUI.h"

namespace Game {

// A state on the course: it knows whose turn it is, films the golfer, and has an interface. Camera and
// interface end with an entry.
class GolfGameState : public GameState {
public:
    virtual void setGolfer(Golfer& newGolfer);  // and the golfer's ball
    virtual Golfer* getGolfer() const { return golfer.get(); }
    virtual Ball* getBall() const { return ball.get(); }

    void unload() override;

protected:
    void internal_load() override;        // the owner's golfer, when it has one
    void shutDown(Leaving how) override;  // after an exit the camera films on, for the next state
    Node* ownerNode() const;

    // Makes the interface; call it in the load. The state enters it with each entry. None if it cannot be made.
    template <class T>
    T* makeUI(const std::string& name, Node* container) {
        T* made = makeStateUI<T>(name, container);
        stateUI = made;
        return made;
    }
    template <class T>
    T* makeUI(const std::string& name) {
        return makeUI<T>(name, ownerNode());
    }

    // Shows a window for this entry only: openScreen(loadWindow(holeResultsScreen, {...})). If it arrives after the state
    // was left or removed, it is closed at once.
    ViewPromise openScreen(const ViewPromise& loading);
    void closeScreen();

    // Films the state's golfer from here on. `whenDone` is called once, when the sequence has reported its end and the
    // state still listens, or at once if there is no such sequence.
    void startCamera(GolfCameraSequence* sequence, std::function<void()> whenDone);
    void leaveCamera();   // the camera films on
    void cancelCamera();  // ends it

    Ref<CourseManager> courseMgr;
    Ref<GolfCameraManager> cameraMgr;
    Ref<Golfer> golfer;
    Ref<Ball> ball;
    Ref<GolfCameraSequence> cameraSequence;  // the one that the state is running, or none
    Ref<BaseGameStateUI> stateUI;
    Ref<UIView> screen;
};

}
