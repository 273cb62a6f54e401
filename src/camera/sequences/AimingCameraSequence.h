#pragma once
#include "camera/GolfCameraSequence.h"

namespace Game {

// Looks over ball and aim from behind and above; before a putt, over the ball to the hole. Then it stands still, but
// for what the player's fingers do. Done when it has arrived.
class AimingCameraSequence final : public GolfCameraSequence {
public:
    // Where it stands and the direction in which it looks. Found in Setup, unless it is to be taken up again.
    std::optional<Pair<Vec3, Vec3>> aimingCameraInfo;
    bool restoreAimingCameraInfo = false;

    void Setup() override;
    void Play() override {}

private:
    Pair<Vec3, Vec3> overBallAndAim() const;
    CamProperties overBallToHole() const;
    float shareOfHole() const;
};

}
