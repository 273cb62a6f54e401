#pragma once
#include "camera/GolfCameraSequence.h"
#include "play/modes/ShotResults.h"

namespace Game {

// Base of all cameras that watch a struck ball. It begins where the last camera stood and can celebrate a ball that has
// dropped.
class ShotCameraSequence : public GolfCameraSequence {
public:
    std::optional<Vec3> overrideShotResultRotation;  // where the result's effect faces; otherwise as the ball came

    void Setup() override;
    void Play() override {}
    void update() override;

protected:
    using ResultData = ShotResultEvents::Data;
    virtual void HandleOnShotResultsComplete(HoleResult, const ResultData&) {}  // of its own ball

    static bool isReplay();
    bool isLocalGolfer() const;
    bool isBallInDownwardFlight() const { return ball->velocity.y < 0; }
    bool isBallGoingToBeInCup() const;  // false while that is not known yet
    Vec3 groundDirection() const;       // in which the ball travels, level and of length 1
    // The place of the hole's green camera that best faces the rolling ball; none on a hole without such cameras.
    std::optional<Vec3> getPositionBasedOnGreenCamLocators() const;

    // From now on the view goes with the sequence's own node, beginning with what is seen now.
    virtual void filmFromHere();
    // Plays sounds and effects. When the result's effect begins, the camera backs off and circles the hole. Resolves
    // when the effects are over.
    Promise<> playBallInCupAnimation(HoleResult holeResult, const ResultData& data);

private:
    void startBallInCupAnimation();
    void rotateAroundHole();

    struct Circle {
        float farthest;  // feet from the hole
        bool isGoingOut;
    };
    std::optional<Circle> circle;
};

}
