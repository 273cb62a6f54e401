#pragma once
#include "assets/WebImage.h"
#include "ui/views/UIScreen.h"

namespace Game {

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
