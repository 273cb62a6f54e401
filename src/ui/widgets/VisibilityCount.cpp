/*
 * Keeps canvases and cameras on while a count of users is above zero. A change that matters goes
 * through `setVisible`, which stores the count, switches the parts and then fires an event.
 * Cameras follow at once, while canvases go off through the derived class's
 * `disableCanvasesLater`.
 */
#include "ui/widgets/VisibilityCount.h"

namespace Game {

void VisibilityCount::describe(Fields<VisibilityCount>& f) {
    f.optional("disableCanvasesWhenOff", &VisibilityCount::disableCanvasesWhenOff);
    f.optional("disableCamerasWhenOff", &VisibilityCount::disableCamerasWhenOff);
    f.optional("events", &VisibilityCount::events);
    f.optional("disableCanvasesDelayTime", &VisibilityCount::disableCanvasesDelayTime);
    f.method("IncrementVisible", &VisibilityCount::IncrementVisible);
    f.method("DecrementVisible", &VisibilityCount::DecrementVisible);
    f.method("setCamerasCanvasesAndComponentsEnabled", &VisibilityCount::setCamerasCanvasesAndComponentsEnabled);
    f.method("setCanvasesEnabled", &VisibilityCount::setCanvasesEnabled);
    f.method("setCamerasEnabled", &VisibilityCount::setCamerasEnabled);
}

void VisibilityCount::IncrementVisible() { setVisible(visible + 1); }

// From 3 to 2 only the number changes. From 1, and also from 0, the call goes to `setVisible(0)`,
// so the count never falls below zero, but each extra call fires `onHidden` again.
void VisibilityCount::DecrementVisible() {
    if (visible > 1)
        --visible;
    else
        setVisible(0);
}

void VisibilityCount::setVisible(int count) {
    visible = count;
    setCamerasCanvasesAndComponentsEnabled(visible > 0);
    (visible > 0 ? events.onShow : events.onHidden)();
}

void VisibilityCount::setCamerasCanvasesAndComponentsEnabled(bool enabled) {
    setCanvasesEnabled(enabled);
    setCamerasEnabled(enabled);
}

void VisibilityCount::setCanvasesEnabled(bool enabled) {
    if (disableCanvasesWhenOff.empty()) return;
    // Comes before both cases: showing must not be undone by an older wait, and hiding again
    // starts the wait anew.
    stopCanvasDisableStepperIfExists();
    enabled ? switchCanvases(true) : disableCanvasesLater();
}

void VisibilityCount::switchCanvases(bool enabled) {
    for (auto& canvas : disableCanvasesWhenOff)
        if (canvas) canvas->setEnabled(enabled);
}

void VisibilityCount::setCamerasEnabled(bool enabled) {
    for (auto& camera : disableCamerasWhenOff)
        if (camera) camera->setEnabled(enabled);
}

}
