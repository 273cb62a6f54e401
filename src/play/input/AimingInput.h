#pragma once
#include "camera/InputPanZoomRotate.h"
#include "play/input/InputDrag.h"

namespace Game {

// Reads the fingers of a player who aims: one drags the aim, or the view; two turn the view and bring it nearer. A
// touch that begins on the interface moves nothing.
class AimingInput : public Component {
public:
    Ref<InputDrag> drag;
    Ref<InputPanZoomRotate> panZoomRotate;

    // Of this frame. The mouse's wheel counts as a pinch.
    float getTwoFingerPinchDelta() const {
        return drag->isOverUI() ? 0 : panZoomRotate->twoFingerPinchDelta + panZoomRotate->wheelDelta;
    }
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
