/*
 * Passes on what the player selects in a ToggleGroup as `onTabSelected`, and lets code remove or
 * select buttons by index or pointer. The list and the selection stay in the group, so `created`
 * must have fetched it before the other methods are called.
 */
#include "ui/widgets/UITabGroup.h"

namespace Game {

const ComponentClass<UITabGroup> uiTabGroupClass("UITabGroup");

void UITabGroup::created() {
    group = node().getOrAdd<ToggleGroup>();
    group->onSelected.subscribe(this, [this](int index) { onTabSelected(index, buttonAt(index)); });
}

UISelectableBase* UITabGroup::buttonAt(int index) const {
    auto& buttons = group->toggles();
    return index >= 0 && index < int(buttons.size()) ? buttons[std::size_t(index)] : nullptr;
}

UISelectableBase* UITabGroup::removeButton(int index) {
    UISelectableBase* button = buttonAt(index);
    return button ? removeButton(button) : nullptr;
}
void UITabGroup::removeAllButtons() {
    // `getButtons` returns a copy, so the loop does not depend on the list from which the buttons
    // are being removed.
    for (UISelectableBase* button : getButtons()) removeButton(button);
}

int UITabGroup::setSelected(UISelectableBase* button) {
    auto& buttons = group->toggles();
    const auto found = std::ranges::find(buttons, button);
    // For an unknown button the group gets -1, but the caller gets 0, the same as for the first
    // tab.
    const int index = found == buttons.end() ? -1 : int(found - buttons.begin());
    group->select(index);
    return std::max(index, 0);
}
UISelectableBase* UITabGroup::setSelected(int index) {
    group->select(index);
    return buttonAt(index);
}

}
