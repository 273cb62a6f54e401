#include "play/input/AimingInput.h"

#include "engine/world/World.h"

namespace Game {

void AimingInput::created() {
    drag = node().getOrAdd<InputDrag>();
    panZoomRotate = node().getOrAdd<InputPanZoomRotate>();
}

void AimingInput::setReading(bool isReading) {
    if (drag) {
        drag->reset();
        drag->setEnabled(isReading);
    }
    if (panZoomRotate) panZoomRotate->setEnabled(isReading);
}

}
