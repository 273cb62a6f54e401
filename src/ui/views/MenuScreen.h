#pragma once
#include "ui/views/UIScreen.h"

namespace Game {

// A screen that the main menu leads to. The device's back key leads home, and so does the button that its blueprint
// binds: `ScreenFrame  backButton.onClick=goHome`.
class MenuScreen : public UIScreen {
public:
    void goHome();
    Promise<> onBackButton() override;
    static void describe(Fields<MenuScreen>& f);
};

}
