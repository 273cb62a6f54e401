/*
 * Counts how many ask for visibility and switches cameras and canvases to match. The first request
 * turns both on; when the count is back at 0, cameras go off at once and canvases after a delay,
 * run by a routine that the next switch cancels. `onHidden` therefore fires while the canvases may
 * still be on.
 */
#include "ui/views/NewVisibilityManager.h"

namespace Game {

namespace {
const ComponentClass<NewVisibilityManager> newVisibilityManagerClass("NewVisibilityManager");
const ComponentClass<LayoutDisablerIgnore> layoutDisablerIgnoreClass("LayoutDisablerIgnore");
}

void NewVisibilityManager::describe(Fields<NewVisibilityManager>& f) {
    f.optional("disableCanvasesWhenOff", &NewVisibilityManager::disableCanvasesWhenOff);
    f.optional("disableCamerasWhenOff", &NewVisibilityManager::disableCamerasWhenOff);
    f.optional("events", &NewVisibilityManager::events);
    f.optional("disableCanvasesDelayTime", &NewVisibilityManager::disableCanvasesDelayTime);
    f.method("IncrementVisible", &NewVisibilityManager::IncrementVisible);
    f.method("DecrementVisible", &NewVisibilityManager::DecrementVisible);
}

void NewVisibilityManager::IncrementVisible() {
    ++visible;
    setCamerasCanvasesAndComponentsEnabled(true);
    events.onShow();
}

void NewVisibilityManager::DecrementVisible() {
    // Stays at 0 at the lowest, so that the next request counts as 1 and shows things again.
    visible = std::max(visible - 1, 0);
    if (visible > 0) return;
    setCamerasCanvasesAndComponentsEnabled(false);
    events.onHidden();
}

void NewVisibilityManager::setCamerasCanvasesAndComponentsEnabled(bool enabled) {
    if (!disableCanvasesWhenOff.empty()) {
        // Stopped in both cases: a pending routine would otherwise switch off canvases that have
        // just come back, or run beside a second one.
        stopCanvasDisableStepperIfExists();
        if (enabled)
            setCanvasesEnabled(true);
        else
            disableCanvasesStepper = startRoutine(disableCanvasesLater());
    }
    for (auto& camera : disableCamerasWhenOff)
        if (camera) camera->setEnabled(enabled);
}

void NewVisibilityManager::setCanvasesEnabled(bool enabled) {
    for (auto& canvas : disableCanvasesWhenOff)
        if (canvas) canvas->setEnabled(enabled);
}

Routine NewVisibilityManager::disableCanvasesLater() {
    co_await wait(Seconds(disableCanvasesDelayTime));
    setCanvasesEnabled(false);
}

void NewVisibilityManager::stopCanvasDisableStepperIfExists() {
    // The id becomes 0 here, so calling this again does nothing.
    if (disableCanvasesStepper) stopRoutine(std::exchange(disableCanvasesStepper, 0));
}

}
