#pragma once
#include "core/services/SceneBehaviourSingleton.h"

namespace Game {

// Starts the game anew inside the same process: for another account, and after what it could not go on with.
class ReloadManager : public SceneBehaviourSingleton<ReloadManager> {
public:
    // Once this frame is drawn. Nothing more while one is already coming.
    static void reloadNextFrame(const std::string& reason = {}) {
        if (instance()) instance()->schedule(reason);
    }
    virtual bool willReloadNextFrame() const = 0;

protected:
    virtual void schedule(const std::string& reason) = 0;
};
}
