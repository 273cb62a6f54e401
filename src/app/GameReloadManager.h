#pragma once
#include "app/ReloadManager.h"

namespace Game {

// Everything but this manager goes, and the boot scene comes.
class GameReloadManager final : public ReloadManager {
public:
    bool willReloadNextFrame() const override { return isScheduled; }

private:
    void schedule(const std::string& reason) override;
    Routine reload();
    bool isScheduled = false;
};

}
