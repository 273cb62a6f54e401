/*
 * Puts two finger readers on its own node, switches both on and off with itself, resets the drag
 * at each switch, and destroys both at the end.
 */
#include "play/input/AimingInput.h"

#include "engine/world/World.h"

namespace Game {

void AimingInput::created() {
    drag = node().add<InputDrag>();
    panZoomRotate = node().add<InputPanZoomRotate>();
}

void AimingInput::destroyed() {
    if (drag) drag->destroy();
    if (panZoomRotate) panZoomRotate->destroy();
}

void AimingInput::setReading(bool isReading) {
    if (drag) {
        drag->reset();
        drag->setEnabled(isReading);
    }
    if (panZoomRotate) panZoomRotate->setEnabled(isReading);
}

}
