/*
 * Sets up the general asset manager for this game and reports content failures to the player.
 * created() fills the settings from the build and connects the courses; at startup, a manifest
 * from the cached configuration is offered to the base class before its own initializer runs.
 * Failures from the manager's event and from callers of downloadBundlesFailed() end in the same
 * message, and aborted downloads are left out.
 */
#include "assets/GameAssetManager.h"

#include "app/FatalMessageManager.h"
#include "assets/CourseContent.h"
#include "core/AnalyticsServiceApi.h"
#include "core/ContentHost.h"
#include "core/CrashManager.h"
#include "core/Log.h"
#include "core/services/ServiceLocator.h"
#include "core/startup/StartupInitializerManager.h"
#include "net/services/BuildSettings.h"
#include "net/services/RuntimeConfigServiceApi.h"

namespace Game {

static const ComponentClass<GameAssetManager> gameAssetManagerClass("Game.GameAssetManager");

static void showFailure(const Failure& failure) {
    // An aborted download was called off on purpose, so the player sees nothing.
    if (failure.as<DownloadAbortedException>()) return;
    if (auto* messages = FatalMessageManager::instance())
        messages->showFatalDLCMessage(failure);
    else
        CrashManager::leaveBreadcrumb("Not able to bring up showFatalDLCMessage");
}

void GameAssetManager::created() {
    // The settings are filled before AssetManager::created() runs, so that the base class finds
    // them complete. The subscription and the courses follow once the base is set up.
    AssetSettings& setup = settings();
    const BuildSettings& build = world().part<BuildSettings>();
    setup.allowBlockingDownloading = true;
    setup.assetUrlBase = build.contentUrl + "/content/";
    setup.assetUrlManifestBase = build.contentUrl + "/released/";
    setup.bundleName = build.packageId;
    setup.buildNumber = BuildVersion::buildNumber;
    setup.generatedVersionString = BuildVersion::contentText();
    setup.gitHash = BuildVersion::gitHash();
    world().part<ContentHost>().images = build.contentUrl + "/images";
    AssetManager::created();
    onDLCFailedToDownload.subscribe(this, [](const Failure& failure) { showFailure(failure); });
    connectCourses(*this);
}

void GameAssetManager::addInitializer() {
    if (auto* initializers = StartupInitializerManager::instance())
        initializers->addInitializer<ServiceLocator>(this, &GameAssetManager::startupInitializer);
}

// The start configuration may contain a manifest of its own.
static std::shared_ptr<const BundleManifest> manifestOfConfiguration() {
    const auto* service = serviceIfAny<RuntimeConfigServiceApi>();
    const auto config = service ? service->getCachedRuntimeConfig() : std::nullopt;
    // No service, no cached configuration and an empty text all mean the same: there is no
    // override. Text that cannot be read is logged and also gives null, so a bad configuration
    // does not stop the start.
    if (!config || config->manifest.text.empty()) return nullptr;
    try {
        return std::make_shared<const BundleManifest>(BundleManifest::read(config->manifest.text));
    } catch (const std::exception& error) {
        LOG_ERROR("GameAssetManager: the configuration's manifest is not used: " + std::string(error.what()));
        return nullptr;
    }
}

Routine GameAssetManager::startupInitializer() {
    // Must be set before the base initializer is awaited below, since it is handed over through
    // the settings. The override is passed on even when it is null.
    settings().initCallback = [](AssetManager& manager) {
        auto manifest = manifestOfConfiguration();
        LOG_INFO("GameAssetManager: Setting manifest to (" + (manifest ? std::to_string(manifest->manifestId) : "") +
                 ")");
        manager.setManifestOverride(manifest);
    };
    co_await AssetManager::startupInitializer();
}

bool GameAssetManager::throwFailIfNoManifest() {
    // The base class must be named here. Without it the call would find this static function again
    // and never end.
    return instance() && instance()->AssetManager::throwFailIfNoManifest();
}

void GameAssetManager::sendAnalyticsDLCDownloadFailure() {
    if (!instance()) return;
    auto info = instance()->downloads().getAssetDownloadInfo();
    AnalyticsUtils::post("dlc", {{"WHAT", "failure"},
                                 {"TIME", info.secondsRequiredToDownload},
                                 {"NUM_ITEMS", info.numberOfBundlesDownloaded},
                                 {"NUM_BYTES", info.totalBytesDownloaded}});
}

void GameAssetManager::downloadBundlesFailed(const Failure& failure) {
    // The test for an instance comes first because the analytics read their numbers from its
    // downloads.
    if (failure.as<DownloadAbortedException>() || !instance()) return;
    sendAnalyticsDLCDownloadFailure();
    showFailure(failure);
}

}
