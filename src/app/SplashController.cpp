#include "app/SplashController.h"

#include "assets/AssetManager.h"
#include "core/startup/StartupInitializerManager.h"
#include "core/text/Translation.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/blueprint/States.h"
#include "engine/text/Font.h"
#include "ui/views/FlowManager.h"

namespace Game {

static const ComponentClass<SplashController> splashControllerClass("SplashController");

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

float SplashController::percentNow() {
    auto* initializers = StartupInitializerManager::instance();
    if (!initializers) return 0;
    if (initializers->percentProgress() < 100)
        return STARTUP_INITIALIZER_PERCENT / 100 * float(initializers->percentProgress());
    const auto* flow = FlowManager::instance();
    if (!flow) return STARTUP_INITIALIZER_PERCENT;
    auto& downloads = AssetManager::instance()->downloads();
    if (flow->downloadingAssets() && downloads.totalBytesToDownload() > 0)
        return STARTUP_INITIALIZER_PERCENT + (POST_DLC_PERCENT - STARTUP_INITIALIZER_PERCENT) *
                                                 float(downloads.bytesDownloaded()) /
                                                 float(downloads.totalBytesToDownload());
    return STARTUP_INITIALIZER_PERCENT + flow->loadingPercent() * (100 - STARTUP_INITIALIZER_PERCENT) / 100;
}

void SplashController::update() {
    const float percent = percentNow();
    if (percent <= currentPercent) return;  // the bar never goes back
    currentPercent = percent;
    setWaiting(false);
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
    canvasGroup->blocksRaycasts = false;
    auto fade = [this](float alpha) { canvasGroup->setAlpha(alpha); };
    tween(this, canvasGroup->alpha(), 0.0f, fadeTime, fade).onRealTime().onComplete([this] { node().destroy(); });
}

}
