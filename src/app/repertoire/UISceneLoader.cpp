/*
 * Asks the scene manager for the named scene when enabled and to unload it when disabled, so the
 * name must stay the same in between; without a manager or a name it does nothing.
 */
#include "app/GameSceneManager.h"

namespace Game {

// Loads a scene while this component is enabled. Only blueprints use it.
class UISceneLoader : public Component {
public:
    std::string sceneName;
    void enabled() override {
        if (auto* scenes = GameSceneManager::instance(); scenes && !sceneName.empty()) scenes->loadScene(sceneName);
    }
    void disabled() override {
        if (auto* scenes = GameSceneManager::instance(); scenes && !sceneName.empty()) scenes->unloadScene(sceneName);
    }
    static void describe(Fields<UISceneLoader>& f) { f("sceneName", &UISceneLoader::sceneName); }
};
static const ComponentClass<UISceneLoader> uiSceneLoaderClass("UISceneLoader");

}
