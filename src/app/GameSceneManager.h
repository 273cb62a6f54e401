#pragma once
#include <map>

#include "core/services/SceneBehaviourSingleton.h"

namespace Game {

// Brings in the scene that stays for as long as the game runs, with the interface and the flow manager, and others on
// top of it, one at a time: "Golfbag" is the blueprint Scenes/Golfbag.
class GameSceneManager : public SceneBehaviourSingleton<GameSceneManager> {
public:
    Promise<> loadScene(const std::string& sceneName);    // resolved at once when it is there; others go
    Promise<> unloadScene(const std::string& sceneName);  // resolved at once for one that was not loaded here
    Promise<> unloadAllScenes();

    void created() override;
    Routine startupInitializer();

private:
    std::map<std::string, Ref<Node>> loadedScenes;
};
}
