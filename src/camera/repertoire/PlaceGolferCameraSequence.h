#pragma once
#include "camera/GolfCameraSequence.h"

namespace Game {

// From high above down to the aim, which it follows softly. Where the player's fingers move it, it stays beside the
// aim.
class PlaceGolferCameraSequence final : public GolfCameraSequence {
public:
    void Setup() override;
    void Play() override {}
    void update() override;
    void UpdateCameraPositionBasedOnAimer(const Vec3& newPosition);

    void pan(const Vec3& panPosition) override { GolfCameraSequence::pan(panPosition), stayHere(); }
    void rotateDelta(float rotationDelta) override { GolfCameraSequence::rotateDelta(rotationDelta), stayHere(); }
    void zoom(float zoomDelta) override { GolfCameraSequence::zoom(zoomDelta), stayHere(); }
    void twoFingerZoom(float zoomDelta) override { GolfCameraSequence::twoFingerZoom(zoomDelta), stayHere(); }

private:
    void stayHere();
    Vec3 targetCameraPosition, aimerToCameraDirection;
};

}
