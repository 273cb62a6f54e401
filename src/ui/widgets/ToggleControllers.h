#pragma once
#include <functional>

#include "engine/interface/Button.h"
#include "engine/interface/Label.h"

namespace Game {

using namespace engine;

// The on/off switch of the settings. One owner listens to it. It stands on the Toggle that does the work:
//     Toggle musicToggle
//       + OnOffToggleController
class OnOffToggleController : public Component {
public:
    std::function<void(bool isOn)> onToggleAction;

    void create(std::function<void(bool isOn)> onToggle) { onToggleAction = std::move(onToggle); }
    void setState(bool isOn);  // shows it at once, without the action
    void toggle() { control->setOn(!isOn()); }
    bool isOn() const { return control->isOn(); }

    void created() override;
    static void describe(auto& f) { f.method("toggle", &OnOffToggleController::toggle); }

private:
    Ref<Toggle> control;
};

// One entry of a list from which one entry is chosen. The list's owner calls `updateUI` on all entries after a choice.
// The chosen one is in the state `on`.
class GeneralSelectionToggleController : public Component {
public:
    using Callback = std::function<void(GeneralSelectionToggleController&)>;
    Ref<Label> nameLabel;
    Ref<Toggle> toggle;

    void setData(std::string name, std::string identifier, bool isSelected, Callback onSelectCB);
    void updateUI(const std::string& chosenIdentifier);
    const std::string& title() const { return name; }
    const std::string& identifier() const { return id; }
    bool isOn() const { return toggle->isOn(); }

    static void describe(auto& f) {
        f("nameLabel", &GeneralSelectionToggleController::nameLabel);
        f("toggle", &GeneralSelectionToggleController::toggle);
    }

private:
    void toggled(bool isOn);
    void show(bool isOn);
    std::string name, id;
    Callback onSelectCB;
};

}
