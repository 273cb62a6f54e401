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

// Low along the lane, whatever stands on it; where a bend has the cup out of sight, from further up and between both.
CamProperties MiniGolfPuttCameraSequence::viewOfSwing() const {
    CamProperties view = getCameraProperties(golfer->ball->position(), golfer->shotSetupData->aimPosition);
    view.fov = GolfCameraManager::tuning().SwingCameraFov();
    constexpr float ring = 3;               // feet of the rings around the cup that are in sight with it
    constexpr float arcBesideBall = 0.26f;  // half the needle's arc, in halves of the picture's height
    const Vec3 place = golfer->ball->position(), cup = golfer->ball->holePosition;
    const Vec3 right = normalized(glm::cross(view.lookAtPosition - view.position, up));
    const float beside = glm::dot(cup - place, right);
    const Vec3 edge = cup + right * std::copysign(ring, beside);
    const float forArc = arcBesideBall / aspect(), share = (1 - forArc) / (2 - forArc);
    return ViewOverBall{.standard = view,
                        .ball = place,
                        .aspect = aspect(),
                        .aside = right * (beside * share),
                        .farthest = 110,
                        .besideBall = forArc}
        .toOneOf({edge});
}

}
