#pragma once
#include <functional>

#include "ui/views/UIView.h"

namespace Game {

// What screens ask of the menu bar above and below them. The bar itself belongs to the menu.
class HudControls {
public:
    std::function<void()> backAction;  // what its back button does instead of going back

    virtual void show(const ViewPromise& showPromise, bool reverseAnimation) = 0;
    virtual void showNavigation(bool doShow, bool instant = false) = 0;  // the places along the bottom

protected:
    ~HudControls() = default;
};

}
