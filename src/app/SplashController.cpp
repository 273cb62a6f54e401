/*
 * Shows the progress of the start and then hands over to the background screen. In each frame the
 * splash works out one percentage from the initializers, the downloads or the flow manager, and a
 * higher value than before starts a tween of the bar. The background screen waits for the boot
 * configuration and for a picture that it may name, with a time limit on the picture. Once shown
 * or destroyed, it has the flow manager remove the splash.
 */
#include "app/SplashController.h"

#include "account/BootServiceApi.h"
#include "assets/AssetManager.h"
#include "core/services/ServiceLocator.h"
#include "core/startup/StartupInitializerManager.h"
#include "core/text/Translation.h"
#include "core/time/TimingManager.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/blueprint/States.h"
#include "engine/text/Font.h"
#include "net/services/RuntimeConfigServiceApi.h"
#include "ui/views/FlowManager.h"

namespace Game {

static const ComponentClass<SplashController> splashControllerClass("SplashController");
static const ComponentClass<BackgroundLoadingController> backgroundLoadingClass("BackgroundLoadingController");

void SplashController::describe(Fields<SplashController>& f) {
    f("loadingIcon", &SplashController::loadingIcon);
    f("ball", &SplashController::ball);
    f("percentLabel", &SplashController::percentLabel);
    f("canvasGroup", &SplashController::canvasGroup);
    f.method("tryAgain", &SplashController::showProgress);
}

// Nobody knows how long the server's first answer takes, so until then the bar moves without a number.
void SplashController::created() {
    setWaiting(true);
    // Stays invisible until lateUpdate() has counted framesUnseen frames. A preview shows it from
    // the start.
    if (!world().part<Blueprints>().isPreview) canvasGroup->setAlpha(0);
}
void SplashController::setWaiting(bool isWaiting) {
    loadingIcon->setWaiting(isWaiting);
    ball->node().setActive(!isWaiting);
    percentLabel->node().setActive(!isWaiting);
}

// The boot manager keeps trying by itself. The button only hides the message until the next answer.
void SplashController::showNoConnection() { setState(node(), "noConnection"); }
void SplashController::showProgress() { setState(node(), ""); }

// Joins three sources into one scale. Initializers fill 0 to 20: at 50 percent they give 10.
// Downloads fill 20 to 75: half the bytes give 20 + 55 * 0.5 = 47.5. Otherwise the flow manager's
// own percentage is spread over 20 to 100: 50 gives 20 + 50 * 80 / 100 = 60. A change of source
// can lower the result, which update() ignores.
float SplashController::percentNow() {
    auto* initializers = StartupInitializerManager::instance();
    if (!initializers) return 0;
    if (initializers->percentProgress() < 100)
        return STARTUP_INITIALIZER_PERCENT / 100 * float(initializers->percentProgress());
    const auto* flow = FlowManager::instance();
    if (!flow) return STARTUP_INITIALIZER_PERCENT;
    auto& downloads = AssetManager::instance()->downloads();
    // The test for a total above zero also keeps the division below from dividing by zero.
    if (flow->downloadingAssets() && downloads.totalBytesToDownload() > 0)
        return STARTUP_INITIALIZER_PERCENT + (POST_DLC_PERCENT - STARTUP_INITIALIZER_PERCENT) *
                                                 float(downloads.bytesDownloaded()) /
                                                 float(downloads.totalBytesToDownload());
    return STARTUP_INITIALIZER_PERCENT + flow->loadingPercent() * (100 - STARTUP_INITIALIZER_PERCENT) / 100;
}

void SplashController::update() {
    const float percent = percentNow();
    // At the start both values are 0, so this also keeps the bar in its waiting state until there
    // is real progress.
    if (percent <= currentPercent) return;  // the bar never goes back
    currentPercent = percent;
    setWaiting(false);
    // The new tween starts from what the player sees, not from the old goal: if the bar is at 12
    // on its way to 20 and 30 comes in, it runs from 12 to 30 without a jump.
    fillTween.kill();
    auto fill = [this](float now) {
        shownPercent = now;
        loadingIcon->setShareAtOnce(now / 100);
        percentLabel->setText(inPercent(std::to_string(int(now))));
    };
    fillTween = tween(this, shownPercent, percent, fillTime, fill).ease(Ease::inOutCubic).onRealTime();
}

// Opens the menu's typefaces here, one in each frame. Together they would hold up the frame in which the menu comes.
void SplashController::lateUpdate() {
    static constexpr const char* typefaces[] = {"title", "bold", "regular", "icons-fill", "icons-bold"};
    if (frames == framesUnseen) canvasGroup->setAlpha(1);
    if (frames < int(std::size(typefaces))) world().part<Fonts>().find(typefaces[frames]);
    ++frames;
}

void SplashController::remove() {
    // Touches pass through from the first frame of the fade, not only when the node is gone.
    canvasGroup->blocksRaycasts = false;
    auto fade = [this](float alpha) { canvasGroup->setAlpha(alpha); };
    tween(this, canvasGroup->alpha(), 0.0f, fadeTime, fade).onRealTime().onComplete([this] { node().destroy(); });
}

// --- the screen behind it

void BackgroundLoadingController::describe(Fields<BackgroundLoadingController>& f) {
    f.inherit<UIScreen>();
    f("backgroundWebImage", &BackgroundLoadingController::backgroundWebImage);
}

void BackgroundLoadingController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                            const ViewData& restoreState) {
    // The promise can be settled by this timer, by a configuration without a picture, or by the
    // picture's own load, whichever comes first, hence resolveIfPending() in each place. The limit
    // holds only for the picture: the configuration is a load dependency of its own.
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
    // An address such as "/boot/a.png" gets the game server's URL in front if a configuration is
    // cached; others are used as they are. ifPossible() stands before the last step so that a
    // failed picture ends the wait too.
    AssetManager::instance()
        ->loadTexture((address.starts_with('/') && config ? config->gameServerURL : "") + address)
        .then(this, [this](const Texture2D& texture) { backgroundTexture = texture; })
        .ifPossible()  // works without it
        .then(this, [this] { loadBackgroundPromise.resolveIfPending(); });
}

void BackgroundLoadingController::afterLoad() {
    // A picture that arrives after this has run is stored but not shown.
    if (backgroundTexture) backgroundWebImage->setTexture(*backgroundTexture);
    UIScreen::afterLoad();
}

void BackgroundLoadingController::didShow() {
    UIScreen::didShow();
    removeSplash();
}
void BackgroundLoadingController::destroyed() {
    // Needed for a screen that goes before it was ever shown. Otherwise this is the second request
    // to remove the splash.
    removeSplash();
    UIScreen::destroyed();
}
void BackgroundLoadingController::removeSplash() {
    if (auto* flow = FlowManager::instance()) flow->removeSplash();
}

}
