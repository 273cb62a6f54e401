#pragma once
#include "engine/interface/Button.h"

namespace Game {

using namespace engine;

// What a group has one selected of: any Toggle, such as a Tab. It is selected while it `isOn`, and `setOnSilently`
// selects it.
using UISelectableBase = Toggle;

// The tabs of a screen. It stands on the ToggleGroup of a `Tabs` or `TabBar`, which finds them and keeps one selected,
// and tells of the player's choice; selecting by code says nothing. At first the tab of its key `selected=1` is.
class UITabGroup : public Component {
public:
    Event<int, UISelectableBase*> onTabSelected;  // its index, from presses only

    void addButton(UISelectableBase* button) { group->add(*button); }  // those below it come by themselves
    UISelectableBase* removeButton(int index);                         // gives the removed one
    UISelectableBase* removeButton(UISelectableBase* button) { return group->remove(*button), button; }
    void removeAllButtons();
    std::vector<UISelectableBase*> getButtons() const { return group->toggles(); }
    int setSelected(UISelectableBase* button);  // its index; 0 when it is not in the list
    UISelectableBase* setSelected(int index);   // beyond the list: none is selected
    UISelectableBase* currentSelection() const { return buttonAt(group->selected()); }

    void created() override;
    static void describe(Fields<UITabGroup>& f) { f.event("onTabSelected", &UITabGroup::onTabSelected); }

private:
    UISelectableBase* buttonAt(int index) const;
    Ref<ToggleGroup> group;
};

}
