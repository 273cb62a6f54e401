#pragma once
#include "ui/views/UIScreen.h"

namespace Game {

// The background of the screens before the main menu. The splash goes as soon as this screen can be seen.
class BackgroundLoadingController : public UIScreen {
public:
    void didShow() override;
    void destroyed() override;
    static void describe(Fields<BackgroundLoadingController>& f) { f.inherit<UIScreen>(); }

private:
    static void removeSplash();
};

}
