#pragma once
#include "engine/object/Event.h"
#include "engine/world/World.h"

namespace Game {

using namespace engine;

// Closes a popup when the player touches anywhere. It waits 0.1 s after the touch, so that the touch still reaches what
// it was meant for.
class DismissOnClick : public Component {
public:
    Event<> onDismiss;  // fires in each frame of the touch until the element is switched off
    void update() override;
    static void describe(auto& f) { f.event("onDismiss", &DismissOnClick::onDismiss); }
};

// Closes a popup when the finger is lifted. It fires once.
class DismissOnClickUp : public Component {
public:
    Event<> onDismiss;
    void update() override;
    void disabled() override { pressed = false; }  // when the popup opens again it waits for a new touch
    static void describe(auto& f) { f.event("onDismiss", &DismissOnClickUp::onDismiss); }

private:
    bool pressed = false;
};

}
