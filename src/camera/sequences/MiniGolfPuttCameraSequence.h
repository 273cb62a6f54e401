#pragma once
#include "camera/flight/MiniGolfTransparency.h"
#include "camera/sequences/SwingCameraSequence.h"

namespace Game {

// Low behind a mini-golf ball, facing the next checkpoint; what stands between them turns see-through.
class MiniGolfPuttCameraSequence final : public SwingCameraSequence {
public:
    Ref<Node> targetTransform;  // set before the cut

    void Setup() override;
    void stopTransparencyChecker();  // once the ball is on its way
    CamProperties getCameraProperties(const Vec3& ballPosition, const Vec3& tgtPosition) const override;

private:
    CamProperties viewOfSwing() const override;
    Ref<MiniGolfCameraTransparencyChecker> transparencyChecker;
};

}
