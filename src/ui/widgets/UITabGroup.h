#pragma once
#include "ui/widgets/UISelectable.h"

namespace Game {

// Keeps one of its tabs selected and tells of the player's choice; selecting by code says nothing. The tabs below it
// are found by themselves; each stands on a button.
class UITabGroup : public Component {
public:
    Event<int, UISelectableBase*> onTabSelected;  // its index, from presses only
    Ref<UISelectableBase> defaultSelection;
    bool allowMultipleSelections = false;
    bool disableSelectedTab = true;  // it cannot be pressed again

    void addButton(UISelectableBase* button);
    UISelectableBase* removeButton(int index);  // gives the removed one
    UISelectableBase* removeButton(UISelectableBase* button);
    void removeAllButtons();
    std::vector<UISelectableBase*> getButtons() const;
    int setSelected(UISelectableBase* button);  // its index; 0 when it is not in the list
    UISelectableBase* setSelected(int index);   // beyond the list: none is selected
    UISelectableBase* currentSelection() const { return selection.get(); }

    void started() override;
    static void describe(Fields<UITabGroup>& f);

private:
    void pressed(UISelectableBase* button);
    std::vector<Ref<UISelectableBase>> tabButtons;
    Ref<UISelectableBase> selection;
};

}
