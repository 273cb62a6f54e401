#pragma once
#include "camera/InputPanZoomRotate.h"
#include "play/input/InputDrag.h"

namespace Game {

// The fingers of whoever aims: one drags the aim, or the view; two turn the view and bring it nearer. What begins over
// the interface moves nothing.
class AimingInput : public Component {
public:
    Ref<InputDrag> drag;
    Ref<InputPanZoomRotate> panZoomRotate;

    // Of this frame.
    float getTwoFingerPinchDelta() const { return drag->isOverUI() ? 0 : panZoomRotate->twoFingerPinchDelta; }
    float getRotationDelta() const { return drag->isOverUI() ? 0 : panZoomRotate->rotationDelta; }
    std::optional<Vec3> getPanPosition() const { return drag->isOverUI() ? std::nullopt : panZoomRotate->panPosition; }
    bool isNavigating() const { return panZoomRotate->isBeingUsed; }

    void created() override;
    void destroyed() override;
    void enabled() override { setReading(true); }
    void disabled() override { setReading(false); }

private:
    void setReading(bool isReading);
};

}
