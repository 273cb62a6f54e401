#include "app/BootFlowManager.h"

#include "app/BootTexts.h"
#include "app/GameStartupManager.h"
#include "app/SplashController.h"
#include "core/Failures.h"
#include "core/Log.h"
#include "core/time/TimingManager.h"
#include "engine/blueprint/Blueprint.h"

namespace Game {

void BootFlowManager::loadBootScene(World& world) {
    useBootTexts(world);
    Node& splash = Blueprint::load(world, "Screens/Boot/Splash")->instantiate();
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
