#pragma once
#include "ui/views/UIView.h"

namespace Game {

// Names the view that a tab opens; whoever owns the tabs shows it.
class TabButton : public Component {
public:
    Ref<UIView> viewToLoad;
    static void describe(Fields<TabButton>& f) { f("viewToLoad", &TabButton::viewToLoad); }
};

}
