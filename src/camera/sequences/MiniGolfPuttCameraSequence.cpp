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

// Looks low along the lane, whatever stands on it. Where a bend hides the cup, it looks from higher up, and from
// between ball and cup.
CamProperties MiniGolfPuttCameraSequence::viewOfSwing() const {
    CamProperties view = getCameraProperties(golfer->ball->position(), golfer->shotSetupData->aimPosition);
    view.fov = GolfCameraManager::tuning().SwingCameraFov();
    constexpr float ring = 3;           // feet of the rings around the cup that are in sight with it
    constexpr float besideBall = 0.3f;  // of half the picture's width: the needle's arc wants room there
    constexpr float steepest = 60;  // degrees: narrow pictures show a lane from above that wide ones show from behind
    const Vec3 place = golfer->ball->position(), cup = golfer->ball->holePosition;
    const Vec3 right = normalized(glm::cross(view.lookAtPosition - view.position, up));
    const float beside = glm::dot(cup - place, right), share = (1 - besideBall) / (2 - besideBall);
    const Vec3 edge = cup + right * std::copysign(ring, beside);
    const ViewOverBall over{.standard = view,
                            .ball = place,
                            .aspect = aspect(),
                            .aside = right * (beside * share),
                            .steepest = steepest,
                            .besideBall = besideBall};
    return withDrawnBall(over.toOneOf({edge}), *golfer->ball);
}

}
