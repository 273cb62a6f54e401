#pragma once
#include "core/services/SceneBehaviourSingleton.h"

namespace Game {

// Does nothing itself. It marks the point of the start at which everything is ready that scenes need.
class CoreSystemsManager : public SceneBehaviourSingleton<CoreSystemsManager> {
public:
    void created() override;
    Routine startupInitializer() { co_return; }
};
}
