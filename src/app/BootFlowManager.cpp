/*
 * Brings up the splash and fetches the runtime config before anything else of the game starts. The
 * built-in texts are installed first, then the splash is created, then the manager that fetches
 * the config. A failed fetch is repeated until it succeeds or fails in a way that counts as not
 * fatal. Then the startup manager is added and receives the same config service and splash.
 */
#include "app/BootFlowManager.h"

#include "app/GameStartupManager.h"
#include "app/SplashController.h"
#include "core/Failures.h"
#include "core/Log.h"
#include "core/time/TimingManager.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/blueprint/Plan.h"
#include "engine/files/Preferences.h"
#include "ui/localization/GameLocManager.h"
#include "ui/localization/LocManager.h"

namespace Game {

// Gives the first screen its texts in the player's language, from the texts that came with the game. The localization
// manager takes over as soon as it is there.
static void useBootTexts(World& world) {
    const std::string chosen =
        world.part<Preferences>().text(std::string(LocManager::languagePreference), languageOfDevice());
    // English is the fallback when the chosen language has no built-in texts. If neither has any,
    // the text source stays as it was.
    for (const std::string& language : {chosen, std::string("en")}) {
        auto texts = builtInTexts(world, language);
        if (texts.empty()) continue;
        // The function owns the texts, because they must outlive this call. A key without a text
        // gives nothing rather than an empty string.
        world.part<TextSource>().find = [texts = std::move(texts)](std::string_view file, std::string_view key) {
            const std::string* found = texts.get(LocManager::getKey(file, key));
            return found ? std::optional(*found) : std::nullopt;
        };
        return FontLocalizationSupport().setFontFallbacksToLanguage(language, false);
    }
}

void BootFlowManager::loadBootScene(World& world) {
    useBootTexts(world);
    Node& splash = Blueprint::load(world, "Screens/Boot/Splash")->instantiate();
    // The splash is handed on to the startup manager, so it must survive a change of scene.
    splash.keepOnSceneLoad();
    Node::create("GameManagers").add<BootFlowManager>().tempCanvas = splash;
}

void BootFlowManager::created() {
    TimingManager::reset();
    TimingManager::split("BootSceneSplash - start");
    config = std::make_shared<RuntimeConfigService>();
    fetchConfig();
}

// Time in the background does not count as loading time.
void BootFlowManager::applicationPaused(bool isPaused) {
    LOG_INFO(std::string("BootFlowManager: load-times pauseStatus = ") + (isPaused ? "true" : "false"));
    isPaused ? TimingManager::pause() : TimingManager::resume();
}

void BootFlowManager::fetchConfig() {
    LOG_INFO("BootFlowManager: fetching runtime config. retry number " + std::to_string(retries));
    config->fetchRuntimeConfig()
        .then(this, [this](const RuntimeConfig&) { allGood(); })
        .catchError(this, [this](const Failure& failure) { handleFailure(failure); });
}

void BootFlowManager::handleFailure(const Failure& failure) {
    // The game starts despite such a failure. After any other one the splash reports the missing
    // connection, and the next fetch begins at once.
    if (failure.as<NonFatalException>()) return allGood();
    LOG_WARNING("BootFlowManager: retying to fetch runtime config. retry number " + std::to_string(++retries));
    if (auto* splash = tempCanvas ? tempCanvas->get<SplashController>() : nullptr) splash->showNoConnection();
    fetchConfig();
}

void BootFlowManager::allGood() {
    TimingManager::split("BootSceneSplash - done fetching runtime config");
    onFoundWifi();
    LOG_INFO("BootFlowManager: triggering to bring down no wifi");
    if (auto* splash = tempCanvas ? tempCanvas->get<SplashController>() : nullptr) splash->showProgress();
    auto& startup = node().add<GameStartupManager>();
    startup.runtimeConfigService = config;
    startup.tempCanvas = tempCanvas;
}

}
