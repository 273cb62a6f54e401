#include "camera/sequences/MiniGolfPuttCameraSequence.h"

#include "camera/GolfCameraManager.h"
#include "camera/ViewOverBall.h"

namespace Game {

void MiniGolfPuttCameraSequence::Setup() {
    SwingCameraSequence::Setup();
    transparencyChecker = node().getOrAdd<MiniGolfCameraTransparencyChecker>();
    transparencyChecker->ball = ball;
}

void MiniGolfPuttCameraSequence::stopTransparencyChecker() {
    if (transparencyChecker) transparencyChecker->destroy();
}

CamProperties MiniGolfPuttCameraSequence::getCameraProperties(const Vec3&, const Vec3&) const {
    const Vec3 place = golfer->ball->position();
    const Vec3 ahead = targetTransform ? normalized(projectOnPlane(targetTransform->position() - place, up)) : Vec3(0);
    return {place - ahead * MiniGolfView::back + up * MiniGolfView::above, place + up * MiniGolfView::lookAbove};
}

// Low along the lane, whatever stands on it; from further up where the cup would be out of sight.
CamProperties MiniGolfPuttCameraSequence::viewOfSwing() const {
    CamProperties view = getCameraProperties(golfer->ball->position(), golfer->shotSetupData->aimPosition);
    view.fov = GolfCameraManager::tuning().SwingCameraFov();
    return ViewOverBall{view, golfer->ball->position(), aspect()}.toOneOf({golfer->ball->holePosition});
}

}
