#pragma once
#include "camera/GolfCameraManager.h"
#include "physics/course/CourseManager.h"
#include "play/input/Golfer.h"
#include "play/ui/BaseGameStateUI.h"

namespace Game {

enum class LayerType;

// A state on the course: knows whose turn it is, films it, and has an interface. Both end with an entry.
class GolfGameState : public GameState {
public:
    virtual void setGolfer(Golfer& newGolfer);  // and his ball
    virtual Golfer* getGolfer() const { return golfer.get(); }
    virtual Ball* getBall() const { return ball.get(); }

    void unload() override;

protected:
    void internal_load() override;        // the owner's golfer, when it has one
    void shutDown(Leaving how) override;  // after an exit the camera films on, for the next state
    Node* ownerNode() const;

    // The interface, for the load; the entry of the state enters it. None when it cannot be made.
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

    // A view of its own, for this entry. It may arrive when the state was left, or is no more: then it is closed at once.
    ViewPromise openScreen(const std::string& path, LayerType layer, const ViewData& data = {});
    void closeScreen();

    // Films the state's golfer from here on. `whenDone` is called once, when the sequence has reported its end and the
    // state still listens; at once when there is no such sequence.
    void startCamera(GolfCameraSequence* sequence, std::function<void()> whenDone);
    void leaveCamera();   // it films on
    void cancelCamera();  // and is forgotten

    Ref<CourseManager> courseMgr;
    Ref<GolfCameraManager> cameraMgr;
    Ref<Golfer> golfer;
    Ref<Ball> ball;
    Ref<GolfCameraSequence> cameraSequence;  // the one that the state is running, or none
    Ref<BaseGameStateUI> stateUI;
    Ref<UIView> screen;
};

}
