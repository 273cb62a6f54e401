#pragma once
#include "core/services/SceneBehaviourSingleton.h"
#include "engine/async/Failure.h"

namespace Game {

enum class RequestErrorCode;

// Shows a message over everything else when the game cannot go on. Once the player has read it, the game starts anew.
// There is only one message; failures after it are dropped.
class FatalMessageManager : public SceneBehaviourSingleton<FatalMessageManager> {
public:
    virtual bool busy() const = 0;  // a message is on show, so other code should not report failures

    virtual void showDefaultFatalPopup() = 0;  // the server cannot be reached
    virtual void showFatalGameServerMessage(RequestErrorCode errorCode) = 0;
    virtual void showFatalDLCMessage(
        const Failure& failure) = 0;  // content; nothing for a download that was called off
};
}
