#include "camera/sequences/FadeOutCameraSequence.h"

#include "camera/CameraFade.h"
#include "camera/GolfCameraManager.h"

namespace Game {

void FadeOutCameraSequence::Setup() {
    constexpr float duration = 2;
    GolfCameraSequence::Setup();
    const auto& last = GolfCameraManager::instance()->previousCamera;
    const CamProperties same{last.position, last.position + last.rotation * forward, last.field};
    raiseDoneAfter(transitionTo(same, duration, CamTransitionType::FADEOUT));
}

void FadeOutCameraSequence::cancelSequence() {
    GolfCameraSequence::cancelSequence();
    CameraFade::undo();
}

}
