#pragma once
#include "ui/views/UIView.h"
#include "ui/widgets/VisibilityManager.h"

namespace Game {

// Fades its element in once the view around it has been shown, and hides it at once when that view hides. Each happens
// only once.
class FadeOnShow : public Component {
public:
    void started() override;
    static void describe(Fields<FadeOnShow>&) {}

private:
    Ref<CanvasGroup> canvasGroup;
    Tween canvasTween;
};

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

// A visibility count whose canvases wait in game time.
class NewVisibilityManager : public VisibilityCount {
public:
    void stopCanvasDisableStepperIfExists() override;
    static void describe(Fields<NewVisibilityManager>& f) { f.inherit<VisibilityCount>(); }

private:
    void disableCanvasesLater() override { disableCanvasesStepper = startRoutine(waitAndDisable()); }
    Routine waitAndDisable();
    RoutineId disableCanvasesStepper = 0;
};

// Marks an element whose layouts stay on, for code that switches layouts off once everything is in place.
class LayoutDisablerIgnore : public Component {
public:
    bool IncludeChildren = false;  // also for everything inside
    static void describe(auto& f) { f.optional("includeChildren", &LayoutDisablerIgnore::IncludeChildren); }
};

}
