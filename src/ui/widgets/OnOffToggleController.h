#pragma once
#include <functional>

#include "engine/interface/Button.h"
#include "engine/interface/Graphic.h"

namespace Game {

using namespace engine;

// The switch of the settings: a knob that slides between two words. Stands on a button.
class OnOffToggleController : public Component {
public:
    Ref<Graphic> onText, offText;
    Ref<Element> indicator;  // the knob, in the middle of the switch

    void create(std::function<void(bool isOn)> onToggle) { onToggleAction = std::move(onToggle); }
    void setState(bool isOn);  // shows it at once and calls nobody
    void toggle();
    bool isOn() const { return on; }
    void updateUI(bool instant);

    void created() override;
    void started() override { updateUI(true); }  // all have their sizes by now
    void destroyed() override { stop(); }
    static void describe(Fields<OnOffToggleController>& f);

private:
    void stop();
    float endPosition() const;
    bool on = false;
    std::function<void(bool)> onToggleAction;
    Sequence sequence;
};

}
