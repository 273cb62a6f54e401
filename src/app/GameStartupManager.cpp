/*
 * Puts the game together when it starts, and again after each soft restart. It supplies the hooks
 * of StartupManager: crash reporting data, the list of managers, the service factories and the
 * answer to a failed manifest. Dependencies are not expressed by the order of the lists but by
 * addInitializer() and by factories that ask for other services. Registering the services ends
 * with addFeatures(), which fills the shared parts of the world that features add their boot
 * steps, menu entries, links and test buttons to.
 */
#include "app/GameStartupManager.h"

#include "account/AccountManagementController.h"
#include "account/LoginManager.h"
#include "account/networks/AppleSignInService.h"
#include "account/networks/FacebookService.h"
#include "account/networks/GuestService.h"
#include "account/service/AuthService.h"
#include "account/service/BootService.h"
#include "account/service/DeletionService.h"
#include "account/service/UserService.h"
#include "analytics/AnalyticsService.h"
#include "analytics/Attribution.h"
#include "analytics/CollectedFailures.h"
#include "analytics/Collector.h"
#include "analytics/ExperimentService.h"
#include "analytics/FPSManager.h"
#include "analytics/GoogleAnalyticsProvider.h"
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
#include "menu/HelpScreenController.h"
#include "menu/NotificationService.h"
#include "menu/SettingsScreenController.h"
#include "net/services/BuildSettings.h"
#include "net/services/BuildVersionsService.h"
#include "net/services/ConnectionService.h"
#include "net/services/DivoService.h"
#include "net/services/GameDataRequest.h"
#include "net/services/MaintenanceService.h"
#include "net/services/RequestService.h"
#include "net/transport/WebSocketDefereredActionHandler.h"
#include "physics/course/LoadHoleManager.h"
#include "physics/ground/Wind.h"
#include "physics/shots/GolfGameSettings.h"
#include "physics/simulation/SimulationManager.h"
#include "play/input/ShotSetupManager.h"
#include "play/modes/GameModeManager.h"
#include "play/modes/RemoteShotManager.h"
#include "play/states/GameState.h"
#include "presentation/audio/RadioManager.h"
#include "presentation/audio/SoundComponents.h"
#include "presentation/effects/Flag.h"
#include "presentation/rendering/GlobalRenderEffectsManager.h"
#include "presentation/rendering/GolfRenderQualityManager.h"
#include "ui/localization/GameLocManager.h"
#include "ui/localization/LocalizationService.h"
#include "ui/theme/GameColors.h"
#include "ui/widgets/OpenRtxLink.h"

namespace Game {

void GameStartupManager::created() {
    // Set before the base class begins its own work, so that failures during the start already
    // have a reporter to go to.
    CrashManager::setReporter(std::make_shared<CollectedFailures>(world()));
    StartupManager::created();
}

CrashManager::LoadData GameStartupManager::getCrashManagerLoadData() {
    // No manifest may have been loaded yet when this is asked for. The ID is then -1, so the data
    // can be built at any point of the start.
    auto& manifest = world().part<AssetSettings>().loadedBundleManifest;
    return {.platformInitString = world().part<CollectorKeys>().failures,
            .crashManagerEnvironment = "prod",
            .buildNumber = BuildVersion::buildNumber,
            .loadedManifestID = manifest ? manifest->manifestId : -1};
}

void GameStartupManager::addManagers() {
    addManager<GameAssetManager>();
    addManager<GameLocManager>();
    addManager<CoreSystemsManager>();
    addManager<SystemMetricsManager>();
    addManager<AnimationAudioPlayerSoundManagerAdapter>();
    addManager<RadioManager>();
    // A soft restart destroys every root node except the reload manager's own, so on the second
    // start it is still there. It therefore gets a root node of its own instead of going through
    // addManager(), and is created only if there is none. A second one would compete for the
    // singleton.
    if (!ReloadManager::instance()) Node::create("ReloadManager").add<GameReloadManager>();
    addManager<GameSceneManager>();
    addManager<LoginManager>();
    addManager<GameFatalMessageManager>();
    addManager<ResumeManager>();
    auto& settings = addSceneBehaviour<GolfGameSettings>();  // because the login is built on it
    // The initializer is registered from here, with the reference that addSceneBehaviour()
    // returned, whereas managers such as GameSceneManager and ResumeManager register theirs in
    // created().
    StartupInitializerManager::instance()->addInitializer<LoginManager>(&settings,
                                                                        &GolfGameSettings::startupInitializer);
    addManager<GameStateManager>();
    addManager<GameModeManager>();
    addManager<SimulationManager>();
    addManager<LoadHoleManager>();
    addManager<GolfCameraManager>();
    addManager<ShotSetupManager>();
    addManager<GolfRenderQualityManager>();
    addManager<GolfShadowManager>();
    addManager<GlobalRenderEffectsManager>();
    addManager<WindManager>();
    addManager<RemoteShotManager>();
    addManager<FPSManager>();
    addManager<FirebaseInitializerManager>();
    addManager<AppsFlyerConversionDataHandler>();
    addManager<TouchManager>();
    addManager<WebSocketDefereredActionHandler>();
    addManager<AppleSignInManager>();
    addManager<GameNotificationManager>();
    addManager<AppNotificationsManager>();
}

void GameStartupManager::registerServices() {
    // Hands out the instance that was set from outside and already has its configuration, rather
    // than making a new one. The member is read when the factory runs, so it must be set by then.
    addService<RuntimeConfigServiceApi>([this] { return runtimeConfigService; });
    addService<RequestServiceApi, RequestService>();
    addService<BootServiceApi, BootService>();
    addService<AuthServiceApi, AuthService>();
    // Maintenance messages arrive over the connection, so the new service is attached to the
    // server proxy before anyone gets it. The connection service is registered only further down,
    // which is why this must not run until registration is over.
    addService<MaintenanceServiceApi>([] {
        auto maintenance = std::make_shared<MaintenanceService>();
        maintenance->listenTo(*getService<ConnectionServiceApi>().serverProxy());
        return maintenance;
    });
    addService<ConnectionServiceApi, ConnectionService>();
    addService<DebugServiceApi, DebugService>();
    addService<UserServiceApi, UserService>();
    addService<GameDataServiceApi>(
        [] { return std::make_shared<GameDataService>(fetchGameData(getService<RequestServiceApi>())); });
    addService<BuildVersionsServiceApi, BuildVersionsService>();
    addService<AnalyticsServiceApi, AnalyticsService>();
    addService<ExperimentServiceApi, ExperimentService>();
    addService<FacebookServiceApi, FacebookService>();
    addService<GuestServiceApi, GuestService>();
    addService<AppleSignInServiceApi, AppleSignInService>();
    addService<DivoServiceApi, DivoService>();
    addService<LocalizationServiceApi, LocalizationService>();
    addService<DeletionServiceApi, DeletionService>();
    addService<DeepLinkingServiceApi, DeepLinkingService>();
    addService<NotificationServiceApi, NotificationService>();
    addService<RuvuServiceApi, RuvuService>();
    addFeatures();
}

// The order matters: the shared lists are emptied, then the features fill them, and only then are
// the steps sorted, since sorting earlier would miss some. The sorting keeps the order within both
// groups: if A and C may send the player elsewhere and B and D do not, A, B, C, D becomes B, D, A,
// C.
void GameStartupManager::addFeatures() {
    world().part<LegalPages>() = {SettingsScreenController::goToTerms, SettingsScreenController::goToPrivacy};
    // The text of the division's enum value doubles as the name of its colour theme, so renaming
    // one means renaming the other.
    world().part<DivisionThemes>().theme = [](DivisionType type) -> DivisionTheme {
        const auto& theme = GameColors::getThemeByName(enumText(type));
        return {theme.backgroundColor, theme.borderColor};
    };
    // The assignment yields the part itself, so steps refers to the list in the world, now empty,
    // and not to a copy. The same holds for menu below.
    auto& steps = world().part<BootSteps>() = {};  // removes the steps from before a soft restart
    auto& menu = world().part<MenuEntries>() = {};
    auto& testers = world().part<DebugButtons>();
    testers.clear();
    // The links are the one list here that is not emptied. InAppLinks::add() stores a place under
    // its first part, so a feature that adds its place again after a soft restart replaces the old
    // one instead of doubling it.
    FeatureStart start{*this, world().part<InAppLinks>(), steps, menu, testers};
    for (auto& feature : Feature::all()) feature.start(start);
    // Steps that may lead the player elsewhere come last, so that no reward is missed.
    std::ranges::stable_partition(steps.beforeTheMenu, [](auto& step) { return !step.maySendElsewhere; });
    // The manager is looked up when the step runs, not now, so this line does not need it to exist
    // yet.
    steps.behindTheMenu.push_back([] { GameNotificationManager::instance()->startup(); });
    // Before the messages of the day, which then wait for the player's next visit.
    menu.arrivals.push_back({.moment = MenuEntries::Moment::RoundResult,
                             .name = "the account's end",
                             .run = AccountManagementController::reminderOfDeletion()});
}

void GameStartupManager::handleLoadingComplete() {
    // Only a lack of space is answered here, because the player can do something about it. Any
    // other failure of the manifest passes through this method without a message.
    const Failure& failure = AssetManager::instance()->manifestException;
    if (failure && isOutOfSpaceException(failure)) showFatalOutOfSpaceMessage(failure);
}

void GameStartupManager::showFatalOutOfSpaceMessage(const Failure& failure) {
    GameFatalMessageManager::showFatalOutOfSpaceMessage(failure);
}

}
