#pragma once
#include "ui/widgets/VisibilityCount.h"

namespace Game {

// Canvases wait by the clock of the game.
class NewVisibilityManager : public VisibilityCount {
public:
    void stopCanvasDisableStepperIfExists() override;
    static void describe(Fields<NewVisibilityManager>& f) { f.inherit<VisibilityCount>(); }

private:
    void disableCanvasesLater() override { disableCanvasesStepper = startRoutine(waitAndDisable()); }
    Routine waitAndDisable();
    RoutineId disableCanvasesStepper = 0;
};

// Whoever switches layouts off once they are in place leaves those of this element on.
class LayoutDisablerIgnore : public Component {
public:
    bool IncludeChildren = false;  // and all inside
    static void describe(Fields<LayoutDisablerIgnore>& f) {
        f.optional("includeChildren", &LayoutDisablerIgnore::IncludeChildren);
    }
};

}
