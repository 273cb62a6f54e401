#pragma once
#include "camera/GolfCameraSequence.h"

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

}
