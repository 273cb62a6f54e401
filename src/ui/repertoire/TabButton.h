#pragma once
#include "engine/blueprint/Blueprint.h"
#include "ui/views/UIView.h"

namespace Game {

// Names the view that a tab opens. The owner of the tabs shows the view.
class TabButton : public Component {
public:
    Ref<UIView> viewToLoad;
    static void describe(auto& f) { f("viewToLoad", &TabButton::viewToLoad); }
};

// Names a view that is only made when its tab is chosen.
class LoadViewTabButton : public Component {
public:
    BlueprintRef viewToLoad;
    static void describe(auto& f) { f("viewToLoad", &LoadViewTabButton::viewToLoad); }
};

}
