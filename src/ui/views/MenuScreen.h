#pragma once
#include "ui/views/UIScreen.h"

namespace Game {

// A screen that the player reaches from the main menu. The device's back key leads back, and so does the button that
// its blueprint binds: `ScreenFrame  backButton.onClick=goBack`.
class MenuScreen : public UIScreen {
public:
    void goHome();
    void goBack();  // to the previous screen, or home
    Promise<> onBackButton() override;
    static void describe(Fields<MenuScreen>& f);
};

}
