#pragma once
#include "core/collections/Pair.h"
#include "play/states/GolfGameState.h"
#include "play/ui/PreShotMessage.h"

namespace Game {

class PreAimStateUI;

// A moment of a hole in which a message is shown.
class MessageState : public GolfGameState {
public:
    PreShotMessage& preShotMessage();

    void onEnterState() override;

protected:
    void load() override;
    virtual void writeMessage(PreShotMessage&) {}  // what the state itself has to say
    Ref<PreAimStateUI> ui;

private:
    PreShotMessage unseen;  // used if there is no interface
};

// The mode's message after a shot.
class PostShotState : public MessageState, public IStateUIDone {
public:
    void uiDone() override { raiseDoneEvent(); }
};

class TimesUpState : public MessageState, public IStateUIDone {
public:
    bool isLastShot = false;  // set by the mode before an entry: nothing more can follow from it
    void uiDone() override { raiseDoneEvent(); }

protected:
    void writeMessage(PreShotMessage& message) override;
};

// Shown while the server confirms a shot. It never ends by itself: the mode goes on when the answer has come.
class WaitForShotConfirmationState : public MessageState {
protected:
    void writeMessage(PreShotMessage& message) override;
};

// It never ends by itself.
class MatchCompleteState : public MessageState {
protected:
    void writeMessage(PreShotMessage& message) override;
};

// Has no work of its own: the code that places the golfer reports it done.
class PlaceGolferState : public GolfGameState {
protected:
    void load() override {}
};

// The loading screen, which covers everything while a hole loads. It never ends by itself: the mode leaves it.
class GameModeLoadingState : public GolfGameState {
public:
    void onEnterState() override;
    bool isComing() const;  // the course can still be seen

protected:
    void load() override {}
    virtual const char* screenPath() const;

private:
    bool isLoadingScreen = false;
};

// Comes before each shot: the camera moves to where the player aims or putts from, and a message is shown if there is
// one. The state is done when both have finished. The camera then films on for the next state.
class PreAimState : public MessageState, public IStateUIDone {
public:
    // --- set by the mode before an entry, as is the message
    bool skipUI = false, skipCameraInit = false;  // that half counts as finished
    bool enableQuickTransition = false;
    bool restoreAimingCameraInfo = false;  // the camera goes back to where it was:
    std::optional<Pair<Vec3, Vec3>> aimingCameraInfo;
    bool rematchRequested = false;  // carried for head-to-head matches

    void hurry();  // the message ends at once; the camera finishes its move
    void uiDone() override;
    void onEnterState() override;

private:
    GolfCameraSequence* makeCamera();

    // The two halves of the present entry.
    Promise<> cameraIsDone, uiIsDone;
};

}
