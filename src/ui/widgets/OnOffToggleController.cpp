#include "ui/widgets/OnOffToggleController.h"

#include "engine/interface/Look.h"

namespace Game {

namespace {
const ComponentClass<OnOffToggleController> onOffToggleControllerClass("OnOffToggleController");
}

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

}
