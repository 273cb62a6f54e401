/*
 * Loads the boot background while the splash still covers it. Loading waits for the boot config
 * and for a promise that is resolved once the picture has arrived, failed, proved unnecessary or
 * taken too long. The texture is only stored on arrival and goes into the image after loading.
 */
#include "app/BackgroundLoadingController.h"

#include "account/BootServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/time/TimingManager.h"
#include "net/services/RuntimeConfigServiceApi.h"
#include "ui/views/FlowManager.h"

namespace Game {

static const ComponentClass<BackgroundLoadingController> backgroundLoadingClass("BackgroundLoadingController");

void BackgroundLoadingController::describe(Fields<BackgroundLoadingController>& f) {
    f.inherit<UIScreen>();
    f("backgroundWebImage", &BackgroundLoadingController::backgroundWebImage);
}

void BackgroundLoadingController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                            const ViewData& restoreState) {
    // Runs from the start of loading: if the config takes 4 of the 10 seconds, the picture has 6
    // left. The config is a dependency of its own, which this timer does not end.
    callLater(this, Seconds(longestWait), [this] { loadBackgroundPromise.resolveIfPending(); }).onRealTime();
    addLoadDependency(loadBackgroundPromise);
    TimingManager::split("GetBootConfig - start");
    addLoadDependency(getService<BootServiceApi>().getBootConfig().then(this, [this](const BootConfig& config) {
        if (config.customBootScreen.empty())
            loadBackgroundPromise.resolveIfPending();
        else
            loadBackgroundImage(config.customBootScreen);
        TimingManager::split("GetBootConfig - done");
    }));
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

// The server names its own pictures by their paths.
void BackgroundLoadingController::loadBackgroundImage(const std::string& address) {
    const auto config = getService<RuntimeConfigServiceApi>().getCachedRuntimeConfig();
    AssetManager::instance()
        ->loadTexture((address.starts_with('/') && config ? config->gameServerURL : "") + address)
        .then(this, [this](const Texture2D& texture) { backgroundTexture = texture; })
        .ifPossible()  // works without it
        .then(this, [this] { loadBackgroundPromise.resolveIfPending(); });
}

void BackgroundLoadingController::afterLoad() {
    // A picture that arrives after this point is stored but not displayed.
    if (backgroundTexture) backgroundWebImage->setTexture(*backgroundTexture);
    UIScreen::afterLoad();
}

void BackgroundLoadingController::didShow() {
    UIScreen::didShow();
    removeSplash();
}
// Covers a screen that is destroyed before it was shown, which would otherwise leave the splash
// standing.
void BackgroundLoadingController::destroyed() {
    removeSplash();
    UIScreen::destroyed();
}
void BackgroundLoadingController::removeSplash() {
    if (auto* flow = FlowManager::instance()) flow->removeSplash();
}

}
