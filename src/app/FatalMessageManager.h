#pragma once
#include "core/services/SceneBehaviourSingleton.h"
#include "engine/async/Failure.h"

namespace Game {

using namespace engine;

// Tells the player once what the game cannot go on without; when that is read, the game starts anew.
class FatalMessageManager : public SceneBehaviourSingleton<FatalMessageManager> {
public:
    bool busy = false;  // there is a message; whoever has one of his own keeps silent

    void showFatalDLCMessage(const Failure& failure);  // not for downloads that were called off
    static void showFatalOutOfSpaceMessage(const Failure& failure);

    void created() override;

private:
    static void alertAndQuit();
    Promise<> openFatalPopup(const std::string& title, const std::string& message);
};
}
