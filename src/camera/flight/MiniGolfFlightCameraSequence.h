#pragma once
#include "camera/flight/BallAndHoleCameraSequences.h"
#include "camera/flight/MiniGolfTransparency.h"

namespace Game {

// Follows a mini-golf ball from behind, towards the next checkpoint, or from places that the course has for that. Near
// the flag it backs off until ball and hole are in the picture. Over when the shot is.
class MiniGameFollowCameraSequence final : public ShotPartCameraSequence {
public:
    using Place = Pair<Ref<Node>, bool>;

    void Setup() override;
    void Play() override { goLiveHere(); }
    void created() override;

    void updateTargetCheckpoint(const Place& checkpoint);  // and whether it is the flag
    // Sets the place from which it films for a while, and whether it is there at once. With none it films from behind
    // the ball again.
    void updateCurrentStationaryCam(const std::optional<Place>& camera);
    void stopCameraMovement() { forceStoppedMovement = true; }
    void forceStopCamera() { complete(); }

private:
    bool isOver() override;
    void move(float delta);
    Vec3 behindBall();
    void showBallAndHole(float delta);
    Ref<Node> lookTarget;
    Ref<Node> nextCheckpoint, stationaryCamera;
    bool isLookingAtFlag = false, forceStoppedMovement = false;
    std::optional<Vec3> stoppedPlace;  // of the ball, when it came near the hole
    std::optional<Vec3> finalCamera;   // where the last picture is backed off to
};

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
    Vec3 towardsHole() const { return normalized(ball->holePosition - Camera()->node().position()); }

    Ref<MiniGameFollowCameraSequence> follow;
    Ref<TopViewCameraSequence> top;
    Ref<MiniGolfCameraTransparencyChecker> transparencyChecker;
};

}
