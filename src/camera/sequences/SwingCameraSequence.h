#pragma once
#include "camera/GolfCameraSequence.h"
#include "camera/flight/MiniGolfTransparency.h"

namespace Game {

// Close behind the ball while a full shot is swung. Done when it has arrived; with a quick transition, at once.
class SwingCameraSequence : public GolfCameraSequence {
public:
    void Setup() override;
    void Play() override {}
    void update() override;

    // --- for trying out the tuning
    void HandleSwingTypeChanged();   // moves to where the shot's set-up wants it now
    void FindValidCameraPosition();  // down a little, or up until the ground does not hide the ball
    Vec3 GetSwingCameraTargetPosition(const Vec3& ballPosition, const Vec3& aimerPosition) const;
    Vec3 GetSwingCameraTargetLookAt(const Vec3& ballPosition) const;

protected:
    virtual CamProperties viewOfSwing() const;
};

// Close behind the ball, towards the hole, while a putt is lined up and swung. Done when it has arrived.
class PuttingSwingCameraSequence final : public GolfCameraSequence {
public:
    void Setup() override;
    void Play() override {}
};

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
