#pragma once
#include "ui/views/UIScreen.h"
#include "ui/views/UIView.h"

namespace Game {

// The part of the menu bar, above and below the screens, that screens may use. The bar itself belongs to the menu.
class HudControls {
public:
    std::function<void()> backAction;  // replaces what its back button usually does

    virtual void show(const ViewPromise& showPromise, bool reverseAnimation) = 0;
    virtual void showNavigation(bool doShow, bool instant = false) = 0;  // the buttons along the bottom

protected:
    ~HudControls() = default;
};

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
