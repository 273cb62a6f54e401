#pragma once
#include "core/services/SceneBehaviourSingleton.h"

namespace Game {

using namespace engine;

// Starts the game anew inside the same process: everything but this manager goes, and the boot scene comes.
class ReloadManager : public SceneBehaviourSingleton<ReloadManager> {
public:
    static void reloadNextFrame(const std::string& reason);  // nothing more while one is under way

private:
    Routine reload();
    bool willReloadNextFrame = false;
};
}
