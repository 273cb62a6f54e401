#pragma once
#include "play/states/GolfGameState.h"
#include "play/ui/PreShotMessage.h"

namespace Game {

class PreAimStateUI;

// A moment of a hole in which nothing but a message is shown.
class MessageState : public GolfGameState {
public:
    PreShotMessage& preShotMessage();

    void onEnterState() override;

protected:
    void load() override;
    virtual void writeMessage(PreShotMessage&) {}  // what the state itself has to say

private:
    Ref<PreAimStateUI> ui;
    PreShotMessage unseen;  // without an interface
};

// The mode's message after a shot.
class PostShotState : public MessageState, public IStateUIDone {
public:
    void uiDone() override { raiseDoneEvent(); }
};

class TimesUpState : public MessageState, public IStateUIDone {
public:
    void uiDone() override { raiseDoneEvent(); }

protected:
    void writeMessage(PreShotMessage& message) override;
};

// While the server confirms a shot. Never done by itself: the mode goes on when the answer is there.
class WaitForShotConfirmationState : public MessageState {
protected:
    void writeMessage(PreShotMessage& message) override;
};

// Never done by itself.
class MatchCompleteState : public MessageState {
protected:
    void writeMessage(PreShotMessage& message) override;
};

// Has no work of its own: who places the golfer reports it done.
class PlaceGolferState : public GolfGameState {
protected:
    void load() override {}
};

}
