#pragma once
#include "app/ReloadManager.h"

namespace Game {

// Everything but this manager goes, and the boot scene comes. Whatever the end of the old game makes somebody ask for
// meanwhile, there is one restart.
class GameReloadManager final : public ReloadManager {
public:
    bool willReloadNextFrame() const override { return isScheduled; }

private:
    void schedule(const std::string& reason) override;
    Routine reload();
    bool isScheduled = false;
};

}
