#pragma once
#include "core/services/SceneBehaviourSingleton.h"

namespace Game {

// Has no work of its own: when its turn has come, everything is ready that scenes stand on.
class CoreSystemsManager : public SceneBehaviourSingleton<CoreSystemsManager> {
public:
    void created() override;
    Routine startupInitializer() { co_return; }
};
}
