#pragma once
#include "camera/flight/ShotPartsCameraSequence.h"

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

// Sees a long tee shot come down, from the hole's fairway camera nearest to its landing place.
class FairwayLocatorCameraSequence final : public TappableCameraSequence {
public:
    void Setup() override;
    void Play() override { goLive(Start::cut); }

private:
    Vec3 getFirstBouncePosition() const;
};

// Flies down with the ball, behind and above it: first over the ground below, then towards where the ball goes.
class DescentFollowCameraSequence final : public TappableCameraSequence {
public:
    void Setup() override;
    void Play() override { goLive(Start::cut); }
    void created() override;

private:
    void lookAhead();
};

}
