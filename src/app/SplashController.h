#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Look.h"
#include "ui/views/UIScreen.h"

namespace Game {

using namespace engine;

// The first screen. It shows one bar from the first manager to the first hole, or a message that there is no
// connection.
class SplashController : public Component {
public:
    static constexpr float STARTUP_INITIALIZER_PERCENT = 20, POST_DLC_PERCENT = 75;
    static constexpr Seconds fillTime = 0.5s, fadeTime = 0.3s;
    static constexpr int framesUnseen = 3;  // frames in which its pictures and texts arrive

    Ref<BarLook> loadingIcon;
    Ref<Element> ball;  // rolls ahead of the stripes
    Ref<Label> percentLabel;
    Ref<CanvasGroup> canvasGroup;

    void showNoConnection();
    void showProgress();
    void remove();  // fades out and is then destroyed

    void created() override;
    void update() override;
    void lateUpdate() override;
    static void describe(Fields<SplashController>& f);

private:
    static float percentNow();
    void setWaiting(bool isWaiting);
    float currentPercent = 0, shownPercent = 0;
    int frames = 0;
    Tween fillTween;
};

// The background of the screens before the main menu. The server may give it a picture of its own, for which it waits a
// short time. The splash goes as soon as this screen can be seen.
class BackgroundLoadingController : public UIScreen {
public:
    static constexpr float longestWait = 10;  // seconds of real time

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    void didShow() override;
    void destroyed() override;
    static void describe(Fields<BackgroundLoadingController>& f);

private:
    void loadBackgroundImage(const std::string& address);
    static void removeSplash();

    Ref<WebImage> backgroundWebImage;
    std::optional<Texture2D> backgroundTexture;
    Promise<> loadBackgroundPromise{"background"};
};

}
