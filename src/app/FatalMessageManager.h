#pragma once
#include "core/services/SceneBehaviourSingleton.h"
#include "engine/async/Failure.h"

namespace Game {

enum class RequestErrorCode;

// Tells the player what the game cannot go on with, over everything else. Once that is read, the game starts anew.
// There is one message: whatever fails after it is dropped.
class FatalMessageManager : public SceneBehaviourSingleton<FatalMessageManager> {
public:
    virtual bool busy() const = 0;  // there is a message: whoever has one of his own keeps silent

    virtual void showDefaultFatalPopup() = 0;  // the server cannot be reached
    virtual void showFatalGameServerMessage(RequestErrorCode errorCode) = 0;
    virtual void showFatalDLCMessage(
        const Failure& failure) = 0;  // content; nothing for a download that was called off
};
}
