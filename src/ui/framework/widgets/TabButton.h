#pragma once
#include "ui/framework/views/UIView.h"

namespace Qorvane {

// Names the view that a tab opens; whoever owns the tabs shows it.
class TabButton : public Component {
public:
    Ref<UIView> viewToLoad;
    static void describe(Fields<TabButton>& f) { f("viewToLoad", &TabButton::viewToLoad); }
};

}
