#pragma once
#include "core/services/SceneBehaviourSingleton.h"

namespace Game {

// Starts the game anew within the same process: for another account, or after a failure with which the game cannot go
// on.
class ReloadManager : public SceneBehaviourSingleton<ReloadManager> {
public:
    // Restarts once this frame is drawn. Does nothing if a restart is already coming.
    static void reloadNextFrame(const std::string& reason = {}) {
        if (instance()) instance()->schedule(reason);
    }
    virtual bool willReloadNextFrame() const = 0;

protected:
    virtual void schedule(const std::string& reason) = 0;
};
}
