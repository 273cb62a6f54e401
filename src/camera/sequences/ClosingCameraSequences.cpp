/*
 * Gives the two views that close a hole, both starting from the manager's previous camera. One
 * moves from that view to the same view, which holds it still, and fades out; the other keeps a
 * point on a circle around the hole and derives the eye from it each frame.
 */
#include "camera/sequences/ClosingCameraSequences.h"

#include "camera/CameraGround.h"
#include "camera/GolfCameraManager.h"
#include "engine/tween/Tween.h"

namespace Game {

static const ComponentClass<MatchResultsCameraSequence> matchResultsCameraSequence("MatchResultsCameraSequence");

void FadeOutCameraSequence::Setup() {
    constexpr float duration = 2;
    GolfCameraSequence::Setup();
    const auto& last = GolfCameraManager::instance()->previousCamera;
    const CamProperties same{last.position, last.position + last.rotation * forward, last.field};
    raiseDoneAfter(transitionTo(same, duration, CamTransitionType::EASE));
    // Starts early by the length of the fade, so that the screen is black when the transition
    // ends.
    callLater(this, Seconds(duration - CameraFade::FADE_TIME), [this] {
        // The delayed call still comes after a cancel and would darken the next view.
        if (!sequenceCancelled) CameraFade::fadeToBlack();
    });
}

void FadeOutCameraSequence::cancelSequence() {
    GolfCameraSequence::cancelSequence();
    CameraFade::undo();
}

void MatchResultsCameraSequence::Setup() {
    constexpr float usualDistance = 50, aboveHole = 18;  // feet, degrees
    GolfCameraSequence::Setup();
    CameraFade::fadeFromBlack();
    const Vec3 hole = ball->holePosition, before = GolfCameraManager::instance()->previousCamera.position;
    // After a look from high above it begins nearer to the hole.
    const Vec3 aside = projectOnPlane(normalized(before - hole), up);
    // The direction is levelled after it was normalized, so it is shorter the steeper the last
    // look was: from 60 degrees above, its length is 0.5.
    place = hole + raised(aside, aboveHole) * overrideDistanceFromHole.value_or(usualDistance);
    setFov(GolfCameraManager::PUTT_ANIMATION_FOV);
    rotate = true;
    // A turn of 0 sets the node at once, before the first update.
    circle(0);
}

void MatchResultsCameraSequence::update() {
    constexpr float degreesPerSecond = 5;
    if (rotate && ball) circle(degreesPerSecond * world().time.delta);
}

void MatchResultsCameraSequence::circle(float angle) {
    const Vec3 hole = ball->holePosition;
    // The lifted eye isn't stored, so a hill on the way doesn't change the circle behind it.
    place = hole + rotation(angle, up) * (place - hole);
    const Vec3 eye = moveAboveTerrain(place, place);
    node().setPosition(eye);
    node().setRotation(lookRotation(hole - eye));
}

}
