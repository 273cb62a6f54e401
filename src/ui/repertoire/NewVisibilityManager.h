#pragma once
#include "ui/widgets/VisibilityCount.h"

namespace Game {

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
