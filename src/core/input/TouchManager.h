#pragma once
#include "core/services/SceneBehaviourSingleton.h"
#include "engine/input/Input.h"
#include "engine/interface/PointerEvent.h"

namespace Game {

// The first finger that is down, wherever it is; others are not told.
class TouchManager : public SceneBehaviourSingleton<TouchManager> {
public:
    using Touch = Input::Pointer;
    Event<const Touch&> OnTouchDown, OnTouchDrag, OnTouchUp;

    void update() override;
};

// Passes a click on to what a blueprint names: a step of the tutorial can go on when its object is touched.
class FTUEInputController : public Component, public ClickHandler {
public:
    Event<> eventToTrigger;

    void pointerClicked(PointerEvent&) override { eventToTrigger(); }
    static void describe(Fields<FTUEInputController>& f) {
        f.event("eventToTrigger", &FTUEInputController::eventToTrigger);
    }
};

}
