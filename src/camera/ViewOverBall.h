#pragma once
#include "camera/GolfCameraSequence.h"

namespace Game {

// A view over the ball from behind it. The standard view is kept wherever it shows the target. Otherwise the eye goes
// back and up from there, no farther than it has to, and the ball comes to lie at the top of the picture's lowest
// third: the swing control needs the room below.
struct ViewOverBall {
    CamProperties standard;
    Vec3 ball;
    float aspect = 9.0f / 16;  // of the picture
    float grass = 0;           // feet that stand around the ball: one looks over them
    Vec3 aside{};              // how far beside the ball the eye goes, where the standard view won't do
    float steepest = 36;       // degrees above the ball
    float besideBall = 0;      // share of half the picture's width that stays free on both sides of the ball
    // Feet from the ball and degrees above it, of an eye that sees more of the hole than the standard view. Where it
    // can't stand there, it goes as near to that place as it can.
    struct Lookout {
        float distance, angle;
    };
    std::optional<Lookout> lookout;

    CamProperties toOneOf(const std::vector<Vec3>& targets) const;  // on the ground; one of them is enough
    CamProperties toCup(const Vec3& cup) const;  // until it is seen from above as an ellipse, not as a line

private:
    bool shows(const CamProperties& view, const Vec3& place, float beside = 0) const;
    CamProperties fromBehind(const Vec3& ahead, float distance, float angle, float placeOfBall) const;
};

// The ball is drawn some inches above or below where it lies for the physics. Eye and target go up or down with it, and
// it keeps its place in the picture: the swing control hangs on it.
CamProperties withDrawnBall(CamProperties view, const Ball& ball);

}
