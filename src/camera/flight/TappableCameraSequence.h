#pragma once
#include "camera/flight/ShotVirtualCameraSequence.h"

namespace Game {

// Ends early when the player taps, to see the landing from elsewhere.
class TappableCameraSequence : public ShotPartCameraSequence {
public:
    // Only the local player's long tee shots have two views.
    bool canTrackInputs() const;
    bool wasTapped() const { return tapped; }

    void Setup() override;
    void update() override;

protected:
    bool isOver() override { return hasLanded(); }

private:
    bool tapped = false;
    std::optional<int> finger;  // that went down beside the interface
};

}
