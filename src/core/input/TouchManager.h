#pragma once
#include "core/services/SceneBehaviourSingleton.h"
#include "engine/input/Input.h"
#include "engine/interface/PointerEvent.h"

namespace Game {

// Reports the first finger that is down, wherever it is. Other fingers are ignored.
class TouchManager : public SceneBehaviourSingleton<TouchManager> {
public:
    using Touch = Input::Pointer;
    Event<const Touch&> OnTouchDown, OnTouchDrag, OnTouchUp;

    void update() override;
};

// Passes a click on to an object that a blueprint names, so that a step of the tutorial can go on when it is touched.
class FTUEInputController : public Component, public ClickHandler {
public:
    Event<> eventToTrigger;

    void pointerClicked(PointerEvent&) override { eventToTrigger(); }
    static void describe(auto& f) { f.event("eventToTrigger", &FTUEInputController::eventToTrigger); }
};

}
