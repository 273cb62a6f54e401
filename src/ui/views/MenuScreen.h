#pragma once
#include "ui/views/UIScreen.h"

namespace Game {

// A screen that the main menu leads to. The device's back key leads back, and so does the button that its blueprint
// binds: `ScreenFrame  backButton.onClick=goBack`.
class MenuScreen : public UIScreen {
public:
    void goHome();
    void goBack();  // to the screen from which the player came, or home
    Promise<> onBackButton() override;
    static void describe(Fields<MenuScreen>& f);
};

}
