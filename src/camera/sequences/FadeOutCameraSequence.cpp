/*
 * Runs a transition from the last view to itself as a two-second clock, with a delayed fade laid
 * over its end.
 */
#include "camera/sequences/FadeOutCameraSequence.h"

#include "camera/CameraFade.h"
#include "camera/GolfCameraManager.h"
#include "engine/tween/Tween.h"

namespace Game {

void FadeOutCameraSequence::Setup() {
    constexpr float duration = 2;
    GolfCameraSequence::Setup();
    const auto& last = GolfCameraManager::instance()->previousCamera;
    // The view wants a point to look at, so one is taken a unit ahead.
    const CamProperties same{last.position, last.position + last.rotation * forward, last.field};
    raiseDoneAfter(transitionTo(same, duration, CamTransitionType::EASE));
    callLater(this, Seconds(duration - CameraFade::FADE_TIME), [this] {
        // Cancelling doesn't withdraw this call.
        if (!sequenceCancelled) CameraFade::fadeToBlack();
    });
}

void FadeOutCameraSequence::cancelSequence() {
    GolfCameraSequence::cancelSequence();
    CameraFade::undo();
}

}
