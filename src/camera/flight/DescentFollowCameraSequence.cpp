#include "camera/flight/DescentFollowCameraSequence.h"

#include "camera/CameraGround.h"

namespace Game {

static const ComponentClass<DescentFollowCameraSequence> descentFollowCameraSequence("DescentFollowCameraSequence");

void DescentFollowCameraSequence::Setup() {
    constexpr float distance = 20, aboveBall = 30, field = 46;  // feet, degrees
    TappableCameraSequence::Setup();
    node().setPosition(ball->position() + raised(-groundDirection(), aboveBall) * distance);
    virtualCamera->follow = virtualCamera->lookAt = &ball->node();
    virtualCamera->field = field;
}

}
