/*
 * Two controllers on top of a toggle: one passes switches on to a callback, the other makes a
 * toggle act as an entry in a list where one is chosen. Both set the toggle silently when code
 * changes it, so that their callbacks answer only to real switches.
 */
#include "ui/widgets/ToggleControllers.h"

#include "engine/blueprint/States.h"
#include "engine/interface/Look.h"
#include "ui/theme/UISounds.h"
#include "ui/widgets/AudioStateManager.h"

namespace Game {

const ComponentClass<OnOffToggleController> onOffToggleControllerClass("OnOffToggleController");
const ComponentClass<GeneralSelectionToggleController> generalSelectionToggleControllerClass(
    "GeneralSelectionToggleController");

void OnOffToggleController::created() {
    control = node().getOrAdd<Toggle>();
    control->onValueChanged.subscribe(this, [this](bool isOn) {
        if (onToggleAction) onToggleAction(isOn);
    });
}

void OnOffToggleController::setState(bool isOn) {
    control->setOnSilently(isOn);
    if (auto* look = node().get<ToggleLook>()) look->finish();
}

void GeneralSelectionToggleController::setData(std::string newName, std::string identifier, bool isSelected,
                                               Callback callback) {
    // The callback is replaced before the toggle is subscribed again, so a reused entry reports
    // under its new name and identifier.
    name = std::move(newName), id = std::move(identifier), onSelectCB = std::move(callback);
    toggle->onValueChanged.unsubscribe(this);  // an entry may be used again
    toggle->onValueChanged.subscribe(this, [this](bool isOn) { toggled(isOn); });
    if (auto* usual = toggle->node().get<AudioStateManager>()) usual->toggleSound.clear();  // it has a sound of its own
    nameLabel->setText(name);
    show(isSelected);
}

void GeneralSelectionToggleController::toggled(bool isOn) {
    // Put back silently, as a normal change would call toggled() again.
    if (!isOn) return toggle->setOnSilently(true);  // the chosen one cannot be switched off
    if (onSelectCB) onSelectCB(*this);
    UISounds::playSfx("UI_LanguageSwitch");
    show(true);
}

// Called with the chosen identifier, an entry turns itself on if it matches and off otherwise;
// this is how the previous choice gets cleared.
void GeneralSelectionToggleController::updateUI(const std::string& chosenIdentifier) {
    nameLabel->setText(name);
    show(id == chosenIdentifier);
}

void GeneralSelectionToggleController::show(bool isOn) {
    toggle->setOnSilently(isOn);
    setState(node(), isOn ? "on" : "");
}

}
