/*
 * Builds the scene that stays for the whole game and swaps the scenes shown on top of it. The
 * start reaches it in order: CoreSystemsManager waits for services, assets and texts, and
 * GameSceneManager's initializer waits for CoreSystemsManager. That initializer replaces what is
 * in the world with Scenes/GameScene and checks that the interface came with it. Afterwards
 * loadScene() and the unload methods work on loadedScenes, which holds just the scenes on top, not
 * GameScene itself.
 */
#include "app/GameSceneManager.h"

#include "app/ApplicationExt.h"
#include "assets/AssetManager.h"
#include "core/Log.h"
#include "core/services/ServiceLocator.h"
#include "core/startup/StartupInitializerManager.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/device/Device.h"
#include "engine/log/ContentMistake.h"
#include "menu/HudController.h"
#include "ui/localization/LocManager.h"
#include "ui/views/FlowManager.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<CoreSystemsManager> coreSystemsManagerClass("Game.CoreSystemsManager");

void CoreSystemsManager::created() {
    SceneBehaviourSingleton::created();
    StartupInitializerManager::instance()->addInitializer<ServiceLocator, AssetManager, LocManager>(
        this, &CoreSystemsManager::startupInitializer);
}

static const ComponentClass<GameSceneManager> gameSceneManagerClass("Game.GameSceneManager");

void GameSceneManager::created() {
    SceneBehaviourSingleton::created();
    world().part<Blueprints>().readAhead({"Scenes/GameScene"});  // so that it is ready when its turn comes
    StartupInitializerManager::instance()->addInitializer<CoreSystemsManager>(this,
                                                                              &GameSceneManager::startupInitializer);
}

// The game could show nothing without it. Empty if all is there.
static std::string missingInScene() {
    // Returns the first gap it finds, in an order that makes each check possible: the layers can
    // only be asked for once the UIManager is known to exist.
    const auto* interface = UIManager::instance();
    if (!FlowManager::instance()) return "Scenes/GameScene.blueprint: FlowManager";
    if (!interface) return "Common/Interface.blueprint: UIManager";
    if (!InputLockManager::instance()) return "Common/Interface.blueprint: InputLockManager";
    for (LayerType level : {LayerType::Background, LayerType::Screen, LayerType::Gameplay, LayerType::HUD,
                            LayerType::Popups, LayerType::Notification})
        if (!interface->getUILayer(level)) return "Common/Interface.blueprint: UILayer " + std::string(enumText(level));
    return "";
}

Routine GameSceneManager::startupInitializer() {
    LOG_INFO("GameScene start loading");
    const auto isRead = world().part<Blueprints>().readAhead({"Scenes/GameScene"});
    co_await isRead;
    // Carries the failure out of the catch block, because C++ allows no co_await inside a handler
    // and the error path below has to wait.
    std::string mistake;
    try {
        world().clearScene();
        Blueprint::load(world(), "Scenes/GameScene")->instantiate();
        if (std::string missing = missingInScene(); !missing.empty()) {
            missing += " is missing";
            // For a missing flow manager this tells
            // "blueprints/Blueprints/Scenes/GameScene.blueprint: FlowManager is missing", while
            // the exception carries the same text without the leading folders.
            tellContentMistake("blueprints/Blueprints/" + missing);
            throw std::runtime_error(missing);
        }
    } catch (const std::exception& error) {
        mistake = error.what();
    }
    if (mistake.empty()) {
        // Reads the first screens while the player signs in.
        world().part<Blueprints>().readAhead({mainMenuScreen, menuHud});
        co_await nextFrame();
        LOG_INFO("GameScene finished loading");
        co_return;
    }
    LOG_ERROR("GameScene failed to load. Jamming up an error screen. " + mistake);
    std::vector<std::string> buttons{"OK"};
    auto read = Device::current().alert(
        "Alert", "Your game install or updated failed. Please try to re-install or update again.", buttons);
    read.then(this, [](int) { ApplicationExt::Quit(); });
    auto never = [] { return false; };
    // Keeps this initializer from ever finishing, so that the start does not go on without a
    // scene. The way out is the alert's single button, which quits the game.
    co_await until(never);
}

Promise<> GameSceneManager::loadScene(const std::string& sceneName) {
    if (loadedScenes.contains(sceneName)) return Promise<>::resolved();
    // Runs before the new entry is made, so the map holds one scene at most. Its promise can be
    // ignored because the unloading is done when the call returns.
    unloadAllScenes();
    try {
        loadedScenes[sceneName] = Blueprint::load(world(), "Scenes/" + sceneName)->instantiate();
    } catch (...) {
        // Leaves no entry for a scene that failed, or the next call would take it for loaded and
        // resolve at once.
        loadedScenes.erase(sceneName);
        return Promise<>::rejected(Failure::current());
    }
    return Promise<>::resolved();
}

Promise<> GameSceneManager::unloadScene(const std::string& sceneName) {
    if (auto scene = loadedScenes.extract(sceneName); scene && scene.mapped()) scene.mapped()->destroy();
    return Promise<>::resolved();
}

Promise<> GameSceneManager::unloadAllScenes() {
    // The map is emptied before the first node is destroyed. Code that runs during the destruction
    // and calls back into this manager finds no scenes and cannot disturb the loop.
    for (auto& [name, scene] : std::exchange(loadedScenes, {}))
        if (scene) scene->destroy();
    return Promise<>::resolved();
}

}
