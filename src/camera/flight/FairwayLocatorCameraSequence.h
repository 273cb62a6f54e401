#pragma once
#include "camera/flight/TappableCameraSequence.h"

namespace Game {

// Sees a long tee shot come down, from the hole's fairway camera nearest to its landing place.
class FairwayLocatorCameraSequence final : public TappableCameraSequence {
public:
    void Setup() override;
    void Play() override { goLive(Start::cut); }

private:
    Vec3 getFirstBouncePosition() const;
};

}
