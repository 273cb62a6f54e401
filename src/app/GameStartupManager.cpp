#include "app/GameStartupManager.h"

#include "account/LoginManager.h"
#include "account/networks/AppleSignInService.h"
#include "account/networks/FacebookService.h"
#include "account/networks/GuestService.h"
#include "account/service/AuthService.h"
#include "account/service/BootService.h"
#include "account/service/DeletionService.h"
#include "account/service/UserService.h"
#include "analytics/FPSManager.h"
#include "app/CoreSystemsManager.h"
#include "app/FeatureStart.h"
#include "app/GameFatalMessageManager.h"
#include "app/GameReloadManager.h"
#include "app/GameSceneManager.h"
#include "app/ResumeManager.h"
#include "assets/GameAssetManager.h"
#include "camera/GolfCameraManager.h"
#include "core/Failures.h"
#include "core/input/TouchManager.h"
#include "core/startup/StartupInitializerManager.h"
#include "debug/DebugService.h"
#include "menu/AppNotificationsManager.h"
#include "menu/DeepLinkingService.h"
#include "menu/GameNotificationManager.h"
#include "menu/NotificationService.h"
#include "menu/RecordingManager.h"
#include "menu/RuvuService.h"
#include "net/services/BuildSettings.h"
#include "net/services/BuildVersionsService.h"
#include "net/services/ConnectionService.h"
#include "net/services/DivoService.h"
#include "net/services/GameDataRequest.h"
#include "net/services/MaintenanceService.h"
#include "net/services/RequestService.h"
#include "net/transport/WebSocketDefereredActionHandler.h"
#include "physics/course/LoadHoleManager.h"
#include "physics/ground/WindManager.h"
#include "physics/shots/GolfGameSettings.h"
#include "physics/simulation/SimulationManager.h"
#include "play/input/ShotSetupManager.h"
#include "play/modes/GameModeManager.h"
#include "play/modes/RemoteShotManager.h"
#include "play/states/GameStateManager.h"
#include "presentation/audio/RadioManager.h"
#include "presentation/audio/SoundComponents.h"
#include "presentation/rendering/GlobalRenderEffectsManager.h"
#include "presentation/rendering/GolfRenderQualityManager.h"
#include "presentation/rendering/GolfShadowManager.h"
#include "ui/localization/GameLocManager.h"
#include "ui/localization/LocalizationService.h"

namespace Game {

CrashManager::LoadData GameStartupManager::getCrashManagerLoadData() {
    auto& manifest = world().part<AssetSettings>().loadedBundleManifest;
    return {.platformInitString = "",  // no reporting service
            .crashManagerEnvironment = "prod",
            .buildNumber = BuildVersion::buildNumber,
            .loadedManifestID = manifest ? manifest->manifestId : -1};
}

void GameStartupManager::addManagers() {
    addSceneBehaviour<GameAssetManager>();
    addSceneBehaviour<GameLocManager>();
    addSceneBehaviour<CoreSystemsManager>();
    addSceneBehaviour<SystemMetricsManager>();
    addSceneBehaviour<AnimationAudioPlayerSoundManagerAdapter>();
    addSceneBehaviour<RadioManager>();
    if (!ReloadManager::instance()) Node::create("ReloadManager").add<GameReloadManager>();
    addSceneBehaviour<GameSceneManager>();
    addSceneBehaviour<LoginManager>();
    addSceneBehaviour<GameFatalMessageManager>();
    addSceneBehaviour<ResumeManager>();
    auto& settings = addSceneBehaviour<GolfGameSettings>();  // which lies below the login
    StartupInitializerManager::instance()->addInitializer<LoginManager>(&settings,
                                                                        &GolfGameSettings::startupInitializer);
    addSceneBehaviour<GameStateManager>();
    addSceneBehaviour<GameModeManager>();
    addSceneBehaviour<SimulationManager>();
    addSceneBehaviour<LoadHoleManager>();
    addSceneBehaviour<GolfCameraManager>();
    addSceneBehaviour<ShotSetupManager>();
    addSceneBehaviour<GolfRenderQualityManager>();
    addSceneBehaviour<GolfShadowManager>();
    addSceneBehaviour<GlobalRenderEffectsManager>();
    addSceneBehaviour<WindManager>();
    addSceneBehaviour<RemoteShotManager>();
    addSceneBehaviour<FPSManager>();
    addSceneBehaviour<TouchManager>();
    addSceneBehaviour<WebSocketDefereredActionHandler>();
    addSceneBehaviour<AppleSignInManager>();
    addSceneBehaviour<RecordingManager>();
    addSceneBehaviour<GameNotificationManager>();
    addSceneBehaviour<AppNotificationsManager>();
}

void GameStartupManager::registerServices() {
    auto& services = *ServiceLocator::instance();
    services.registerService<RuntimeConfigServiceApi>(runtimeConfigService);
    services.registerService<RequestServiceApi>(std::make_shared<RequestService>());
    services.registerService<BootServiceApi>(std::make_shared<BootService>());
    services.registerService<AuthServiceApi>(std::make_shared<AuthService>());
    auto maintenance = std::make_shared<MaintenanceService>();
    services.registerService<MaintenanceServiceApi>(maintenance);
    services.registerService<ConnectionServiceApi>(std::make_shared<ConnectionService>());
    maintenance->listenTo(*getService<ConnectionServiceApi>().serverProxy());
    services.registerService<DebugServiceApi>(std::make_shared<DebugService>());
    services.registerService<UserServiceApi>(std::make_shared<UserService>());
    auto fetch = fetchGameData(services.getService<RequestServiceApi>());
    services.registerService<GameDataServiceApi>(std::make_shared<GameDataService>(std::move(fetch)));
    services.registerService<BuildVersionsServiceApi>(std::make_shared<BuildVersionsService>());
    services.registerService<FacebookServiceApi>(std::make_shared<FacebookService>());
    services.registerService<GuestServiceApi>(std::make_shared<GuestService>());
    services.registerService<AppleSignInServiceApi>(std::make_shared<AppleSignInService>());
    services.registerService<DivoServiceApi>(std::make_shared<DivoService>());
    services.registerService<LocalizationServiceApi>(std::make_shared<LocalizationService>());
    services.registerService<DeletionServiceApi>(std::make_shared<DeletionService>());
    services.registerService<DeepLinkingServiceApi>(std::make_shared<DeepLinkingService>());
    services.registerService<NotificationServiceApi>(std::make_shared<NotificationService>());
    services.registerService<RuvuServiceApi>(std::make_shared<RuvuService>());
    addFeatures();
}

void GameStartupManager::addFeatures() {
    auto& steps = world().part<BootSteps>() = {};  // without those from before a soft restart
    auto& menu = world().part<MenuEntries>() = {};
    FeatureStart features{*ServiceLocator::instance(), *this, world().part<InAppLinks>(), steps, menu};
#define FEATURE(name) features.name();
#include "app/FeatureList.h"
#undef FEATURE
    steps.behindTheMenu.push_back([] { GameNotificationManager::instance()->startup(); });
}

void GameStartupManager::handleLoadingComplete() {
    const Failure& failure = AssetManager::instance()->manifestException;
    if (failure && isOutOfSpaceException(failure)) showFatalOutOfSpaceMessage(failure);
}

void GameStartupManager::showFatalOutOfSpaceMessage(const Failure& failure) {
    GameFatalMessageManager::showFatalOutOfSpaceMessage(failure);
}

}
