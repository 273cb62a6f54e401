#pragma once
#include <map>

#include "core/services/SceneBehaviourSingleton.h"

namespace Game {

// Does nothing itself. It marks the point of the start at which everything is ready that scenes need.
class CoreSystemsManager : public SceneBehaviourSingleton<CoreSystemsManager> {
public:
    void created() override;
    Routine startupInitializer() { co_return; }
};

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
