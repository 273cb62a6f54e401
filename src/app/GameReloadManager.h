#pragma once
#include "app/ReloadManager.h"

namespace Game {

// Removes everything but this manager and loads the boot scene. Requests that come while the old game ends cause no
// second restart.
class GameReloadManager final : public ReloadManager {
public:
    bool willReloadNextFrame() const override { return isScheduled; }

private:
    void schedule(const std::string& reason) override;
    Routine reload();
    bool isScheduled = false;
};

}
