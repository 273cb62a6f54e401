#pragma once
#include "camera/GolfCameraManager.h"
#include "models/Pins.h"
#include "physics/course/CourseManager.h"
#include "play/input/Golfer.h"
#include "play/input/ShotInputApis.h"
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

    // Makes the interface; call it in the load, and its `enterState` with each entry. The state leaves it by itself. None
    // if it cannot be made.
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

// Base of the shots for which a ball is pulled back. The interface reads the gestures; the state knows what they mean
// for this shot, and writes it into the golfer's set-up.
class PulledBallState : public GolfGameState, public IBallLauncher {
public:
    void onShotStart() override;
    void onShotEnd() override;
    Ball* getBall() const override { return GolfGameState::getBall(); }
    Golfer* getGolfer() const override { return GolfGameState::getGolfer(); }
    float getInitialPower() const override { return aimed.power; }
    float getInitialAccuracy() const override { return aimed.pushPull; }
    float getInitialCurl() const override { return aimed.curl; }
    float getMaxCurl() const override { return 1; }
    float getOverPowerNeedleSpeedPercent() const override;

    void onEnterState() override;

protected:
    void shutDown(Leaving how) override;  // its camera always films on
    // Seconds that the meter's needle takes for there and back. `ballStat` is the stat of the ball that changes its
    // speed; a mode may add to it.
    float needleRoundTrip(BallStatType ballStat, const Object* mode) const;

    PlayerParameters aimed;  // as the player had them when the state was entered
};

}
