#pragma once
#include <functional>

#include "engine/interface/Button.h"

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

}
