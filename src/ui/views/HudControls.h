#pragma once
#include <functional>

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

}
