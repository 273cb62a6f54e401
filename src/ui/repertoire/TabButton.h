#pragma once
#include "engine/blueprint/Blueprint.h"
#include "ui/views/UIView.h"

namespace Game {

// Names the view that a tab opens; whoever owns the tabs shows it.
class TabButton : public Component {
public:
    Ref<UIView> viewToLoad;
    static void describe(Fields<TabButton>& f) { f("viewToLoad", &TabButton::viewToLoad); }
};

// The same for a view that is made when the tab is chosen.
class LoadViewTabButton : public Component {
public:
    BlueprintRef viewToLoad;
    static void describe(Fields<LoadViewTabButton>& f) { f("viewToLoad", &LoadViewTabButton::viewToLoad); }
};

}
