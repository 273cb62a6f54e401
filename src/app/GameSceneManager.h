#pragma once
#include "core/services/SceneBehaviourSingleton.h"

namespace Game {

using namespace engine;

// Brings in the scene that stays for as long as the game runs: the interface and the flow manager.
class GameSceneManager : public SceneBehaviourSingleton<GameSceneManager> {
public:
    void created() override;
    Routine startupInitializer();
};
}
