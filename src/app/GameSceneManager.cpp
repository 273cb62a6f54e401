#include "app/GameSceneManager.h"

#include "app/ApplicationExt.h"
#include "app/CoreSystemsManager.h"
#include "core/Log.h"
#include "core/startup/StartupInitializerManager.h"
#include "core/text/Translation.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/device/Device.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"
#include "ui/widgets/DownloadBarController.h"

namespace Game {

static const ComponentClass<GameSceneManager> gameSceneManagerClass("Game.GameSceneManager");

void GameSceneManager::created() {
    SceneBehaviourSingleton::created();
    StartupInitializerManager::instance()->addInitializer<CoreSystemsManager>(this,
                                                                              &GameSceneManager::startupInitializer);
}

// Downloads before a round lock the interface, and tell there what went wrong.
static void connectDownloadBar(World& world) {
    auto& parts = world.part<DownloadBarParts>();
    parts.addInputLock = [](const std::string& key) { InputLockManager::instance()->addLock(key, false); };
    parts.removeInputLock = [](const std::string& key) { InputLockManager::instance()->removeLock(key); };
    parts.alert = [](const std::string& title, const std::string& text) {
        auto translated = [](const std::string& key) {
            auto dot = key.find('.');
            return translate(key.substr(0, dot), key.substr(dot + 1));
        };
        return UIManager::instance()
            ->openGenericPopup(translated(title), translated(text))
            .then(detached([](const std::optional<std::string>&) {}));
    };
}

Routine GameSceneManager::startupInitializer() {
    LOG_INFO("GameScene start loading");
    std::string mistake;
    try {
        world().clearScene();
        Blueprint::load(world(), "Scenes/GameScene")->instantiate();
    } catch (const std::exception& error) {
        mistake = error.what();
    }
    if (mistake.empty()) {
        connectDownloadBar(world());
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
    co_await until(never);
}

}
