#include "app/GameStartupManager.h"

#include "app/BootFlowManager.h"
#include "app/CoreSystemsManager.h"
#include "app/FatalMessageManager.h"
#include "app/GameSceneManager.h"
#include "app/ReloadManager.h"
#include "assets/GameAssetManager.h"
#include "core/Failures.h"
#include "net/services/BuildSettings.h"
#include "net/services/ConnectionService.h"
#include "net/transport/WebSocketDefereredActionHandler.h"
#include "physics/course/LoadHoleManager.h"
#include "physics/shots/GolfGameSettings.h"
#include "physics/simulation/SimulationManager.h"
#include "ui/localization/GameLocManager.h"

namespace Game {

CrashManager::LoadData GameStartupManager::getCrashManagerLoadData() {
    auto& manifest = world().part<AssetSettings>().loadedBundleManifest;
    return {.platformInitString = "",  // no reporting service
            .crashManagerEnvironment = "prod",
            .buildNumber = BuildVersion::buildNumber,
            .loadedManifestID = manifest ? manifest->manifestId : -1};
}

void GameStartupManager::preInitialize() {
    runtimeConfigService = node().get<BootFlowManager>()->runtimeConfigService();
}

void GameStartupManager::addManagers() {
    addSceneBehaviour<GameAssetManager>();
    addSceneBehaviour<GameLocManager>();
    addSceneBehaviour<CoreSystemsManager>();
    if (!ReloadManager::instance()) Node::create("ReloadManager").add<ReloadManager>();
    addSceneBehaviour<GameSceneManager>();
    addSceneBehaviour<FatalMessageManager>();
    addSceneBehaviour<GolfGameSettings>();
    addSceneBehaviour<SimulationManager>();
    addSceneBehaviour<LoadHoleManager>();
    addSceneBehaviour<WebSocketDefereredActionHandler>();
}

void GameStartupManager::registerServices() {
    auto& services = *ServiceLocator::instance();
    services.registerService<RuntimeConfigServiceApi>(runtimeConfigService);
    services.registerService<ConnectionServiceApi>(std::make_shared<ConnectionService>());
}

void GameStartupManager::handleLoadingComplete() {
    const Failure& failure = AssetManager::instance()->manifestException;
    if (failure && isOutOfSpaceException(failure)) showFatalOutOfSpaceMessage(failure);
}

void GameStartupManager::showFatalOutOfSpaceMessage(const Failure& failure) {
    FatalMessageManager::showFatalOutOfSpaceMessage(failure);
}

}
