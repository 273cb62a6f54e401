#pragma once
#include "engine/object/Event.h"
#include "engine/world/World.h"

namespace Game {

using namespace engine;

// Closes a popup when the player touches anywhere: 0.1 s after the touch, so that it still reaches what it was meant
// for.
class DismissOnClick : public Component {
public:
    Event<> onDismiss;  // once for each frame of the touch until the element is switched off
    void update() override;
    static void describe(Fields<DismissOnClick>& f) { f.event("onDismiss", &DismissOnClick::onDismiss); }
};

// The same when the finger is lifted, once.
class DismissOnClickUp : public Component {
public:
    Event<> onDismiss;
    void update() override;
    void disabled() override { pressed = false; }  // a popup that opens again waits for a touch of its own
    static void describe(Fields<DismissOnClickUp>& f) { f.event("onDismiss", &DismissOnClickUp::onDismiss); }

private:
    bool pressed = false;
};

}
