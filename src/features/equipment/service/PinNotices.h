#pragma once
#include <deque>

#include "core/services/SceneBehaviourSingleton.h"
#include "features/equipment/mastery/PinPropConclusionLoadData.h"

namespace Game {

// Keeps what the player's pins have brought until it is a good moment to tell the player (MenuEntries::Notice).
class PinNotices : public SceneBehaviourSingleton<PinNotices> {
public:
    bool isWaiting() const { return !waiting.empty(); }
    Promise<> showNext();  // settled when it has gone

    void created() override;

private:
    std::deque<std::shared_ptr<PinPropConclusionLoadData>> waiting;
};

}
