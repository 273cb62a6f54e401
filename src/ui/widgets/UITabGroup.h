#pragma once
#include "engine/interface/Button.h"

namespace Game {

using namespace engine;

// The class of the buttons in a group of which one is selected: any Toggle, such as a Tab. It is selected while it
// `isOn`, and `setOnSilently` selects it without an event.
using UISelectableBase = Toggle;

// The tabs of a screen. It stands on the ToggleGroup of a `Tabs` or `TabBar`, which finds the tabs and keeps one
// selected. It reports what the player selects, but not what code selects. At first the tab with `selected=1` is
// selected.
class UITabGroup : public Component {
public:
    Event<int, UISelectableBase*> onTabSelected;  // with the tab's index; only for presses

    // Not needed for tabs below this node.
    void addButton(UISelectableBase* button) { group->add(*button); }
    UISelectableBase* removeButton(int index);  // returns the removed button
    UISelectableBase* removeButton(UISelectableBase* button) { return group->remove(*button), button; }
    void removeAllButtons();
    std::vector<UISelectableBase*> getButtons() const { return group->toggles(); }
    int setSelected(UISelectableBase* button);  // returns its index; 0 if it is not in the list
    UISelectableBase* setSelected(int index);   // an index beyond the list selects none
    UISelectableBase* currentSelection() const { return buttonAt(group->selected()); }

    void created() override;
    static void describe(auto& f) { f.event("onTabSelected", &UITabGroup::onTabSelected); }

private:
    UISelectableBase* buttonAt(int index) const;
    Ref<ToggleGroup> group;
};

}
