/*
 * Films the ball's descent from behind and above, and moves its place in the picture as it nears
 * the recorded landing.
 */
#include "camera/flight/DescentFollowCameraSequence.h"

#include "camera/CameraGround.h"

namespace Game {

static const ComponentClass<DescentFollowCameraSequence> descentFollowCameraSequence("DescentFollowCameraSequence");

void DescentFollowCameraSequence::created() {
    TappableCameraSequence::created();
    virtualCamera->onPlacing.subscribe(this, [this](float) { lookAhead(); });
}

void DescentFollowCameraSequence::lookAhead() {
    constexpr float high = 80, placeHigh = 0.33f, placeLow = -0.25f;  // feet above the landing; places in the picture
    const auto landing = ball && ball->shotRecorder ? ball->shotRecorder->replay->getFirstCollision() : nullptr;
    const float height = landing ? ball->position().y - landing->position.y : high;
    // At 80 feet above the landing the place is 0.33, at 40 feet 0.04 and at its level -0.25;
    // without a recorded landing it stays at 0.33.
    node().get<AimAtTarget>()->place.y = lerp(placeLow, placeHigh, height / high);
}

void DescentFollowCameraSequence::Setup() {
    constexpr float distance = 20, aboveBall = 30, field = 46;  // feet, degrees
    TappableCameraSequence::Setup();
    node().setPosition(ball->position() + raised(-groundDirection(), aboveBall) * distance);
    virtualCamera->follow = virtualCamera->lookAt = &ball->node();
    virtualCamera->field = field;
}

}
