#include "camera/sequences/MiniGolfPuttCameraSequence.h"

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

}
