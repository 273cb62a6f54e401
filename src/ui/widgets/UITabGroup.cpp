#include "ui/widgets/UITabGroup.h"

namespace Game {

namespace {
const ComponentClass<UITabGroup> uiTabGroupClass("UITabGroup");
}

void UITabGroup::describe(Fields<UITabGroup>& f) {
    f.optional("defaultSelection", &UITabGroup::defaultSelection);
    f.optional("allowMultipleSelections", &UITabGroup::allowMultipleSelections);
    f.optional("disableSelectedTab", &UITabGroup::disableSelectedTab);
    f.event("onTabSelected", &UITabGroup::onTabSelected);
}

void UITabGroup::started() {
    for (UISelectableBase* button : node().findAllBelow<UISelectableBase>()) {
        addButton(button);
        if (!button->getIsSelected() && defaultSelection) button->setSelected(defaultSelection == button);
    }
}

void UITabGroup::addButton(UISelectableBase* button) {
    std::erase_if(tabButtons, [](auto& each) { return !each; });
    if (!button || std::ranges::find(tabButtons, button) != tabButtons.end()) return;
    tabButtons.emplace_back(button);
    if (auto* pressable = button->node().get<Button>())
        pressable->onClick.subscribe(this, [this, button = Ref(button)] {
            if (button) pressed(button.get());
        });
}

UISelectableBase* UITabGroup::removeButton(int index) {
    return index >= 0 && index < int(tabButtons.size()) ? removeButton(tabButtons[std::size_t(index)].get()) : nullptr;
}

UISelectableBase* UITabGroup::removeButton(UISelectableBase* button) {
    std::erase_if(tabButtons, [&](auto& each) { return each == button; });
    if (button)
        if (auto* pressable = button->node().get<Button>()) pressable->onClick.unsubscribe(this);
    return button;
}

void UITabGroup::removeAllButtons() {
    for (UISelectableBase* button : getButtons()) removeButton(button);
}

std::vector<UISelectableBase*> UITabGroup::getButtons() const {
    std::vector<UISelectableBase*> buttons;
    for (auto& button : tabButtons)
        if (button) buttons.push_back(button.get());
    return buttons;
}

void UITabGroup::pressed(UISelectableBase* button) {
    if (button->getIsSelected() && disableSelectedTab) return;
    int index = setSelected(button);
    onTabSelected(index, button);
}

int UITabGroup::setSelected(UISelectableBase* button) {
    selection = button;
    auto buttons = getButtons();
    for (UISelectableBase* each : buttons) {
        if (each == button)
            each->setSelected(true);
        else if (!allowMultipleSelections)
            each->setSelected(false);
        auto* pressable = each->node().get<Button>();
        if (disableSelectedTab && pressable) pressable->setInteractable(!each->getIsSelected());
    }
    auto found = std::ranges::find(buttons, button);
    return found == buttons.end() ? 0 : int(found - buttons.begin());
}

UISelectableBase* UITabGroup::setSelected(int index) {
    auto buttons = getButtons();
    UISelectableBase* button = index >= 0 && index < int(buttons.size()) ? buttons[std::size_t(index)] : nullptr;
    setSelected(button);
    return button;
}

}
