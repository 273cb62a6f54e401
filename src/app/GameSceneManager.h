#pragma once
#include <map>

#include "core/services/SceneBehaviourSingleton.h"

namespace Game {

// Loads the scene that stays for as long as the game runs, with the interface and the flow manager. Other scenes come
// on top of it, one at a time: "Golfbag" is the blueprint Scenes/Golfbag.
class GameSceneManager : public SceneBehaviourSingleton<GameSceneManager> {
public:
    Promise<> loadScene(const std::string& sceneName);    // resolves at once if it is there; removes the other scenes
    Promise<> unloadScene(const std::string& sceneName);  // resolves at once if it was not loaded here
    Promise<> unloadAllScenes();

    void created() override;
    Routine startupInitializer();

private:
    std::map<std::string, Ref<Node>> loadedScenes;
};
}
