#pragma once
#include "camera/flight/MiniGameFollowCameraSequence.h"
#include "camera/flight/MiniGolfTransparency.h"
#include "camera/flight/ShotPartsCameraSequence.h"
#include "camera/flight/TopViewCameraSequence.h"

namespace Game {

// The camera of a mini-golf shot: follows the ball, then shows from above where it lies.
class MiniGolfFlightCameraSequence final : public ShotPartsCameraSequence {
public:
    using Place = MiniGameFollowCameraSequence::Place;

    void created() override;
    void Shutdown() override;

    // What the mode tells about the course, see MiniGameFollowCameraSequence.
    void updateTargetCheckpoint(const Place& checkpoint) { follow->updateTargetCheckpoint(checkpoint); }
    void updateCurrentStationaryCam(const std::optional<Place>& camera) { follow->updateCurrentStationaryCam(camera); }
    void stopCameraMovement() { follow->stopCameraMovement(); }
    void forceStopCamera() { follow->forceStopCamera(); }
    void setupTransparencyChecker();  // from now on what hides the ball turns see-through

private:
    ShotPartCameraSequence& firstPart() override { return *follow; }
    ShotPartCameraSequence* partAfter(const ShotPartCameraSequence& part) override;
    void resultIsKnown() override;
    float lastLook() const override { return 0; }
    Vec3 towardsHole() const;

    Ref<MiniGameFollowCameraSequence> follow;
    Ref<TopViewCameraSequence> top;
    Ref<MiniGolfCameraTransparencyChecker> transparencyChecker;
};

}
