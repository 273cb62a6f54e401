/*
 * Switches the canvases of a visibility count off after a wait, in a routine that can be stopped
 * before the wait is over.
 */
#include "ui/repertoire/NewVisibilityManager.h"

namespace Game {

namespace {
const ComponentClass<NewVisibilityManager> newVisibilityManagerClass("NewVisibilityManager");
const ComponentClass<LayoutDisablerIgnore> layoutDisablerIgnoreClass("LayoutDisablerIgnore");
}

Routine NewVisibilityManager::waitAndDisable() {
    co_await wait(Seconds(disableCanvasesDelayTime));
    switchCanvases(false);
}

void NewVisibilityManager::stopCanvasDisableStepperIfExists() {
    // The id is set to 0 before the stop, so a second call does nothing.
    if (disableCanvasesStepper) stopRoutine(std::exchange(disableCanvasesStepper, 0));
}

}
