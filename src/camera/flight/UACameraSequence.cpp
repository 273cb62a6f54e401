/*
 * Places a follow camera beside the ball from the camera manager's offset and damping, then lets
 * that offset drift during the shot. Setup fills the budget of drift that isOver spends. isOver
 * does more than answer: each call that finds the shot still running may shift the offset.
 */
#include "camera/flight/UACameraSequence.h"

#include "camera/GolfCameraManager.h"

namespace Game {

static const ComponentClass<UACameraSequence> uaCameraSequence("UACameraSequence");

void UACameraSequence::Setup() {
    ShotPartCameraSequence::Setup();
    const auto& wanted = *GolfCameraManager::instance()->uaCamera;
    auto& body = *node().get<FollowOffset>();
    body.offset = wanted.offset;
    body.damping = wanted.damp;
    leftToDrift = wanted.offsetMovementMax;
    hasLeft = false;
    node().setPosition(ball->position() + wanted.offset);
    virtualCamera->follow = virtualCamera->lookAt = &ball->node();
}

// The offset drifts the way that the ball goes.
bool UACameraSequence::isOver() {
    constexpr float slow = 0.1f;  // feet a second
    // Until the ball has moved once, its rest before the stroke doesn't count as the end.
    hasLeft = hasLeft || ball->isBallInMotion();
    if (hasLeft && !ball->isBallInMotion()) return true;
    if (bounces() > 0 && glm::length(ball->velocity) <= slow) return true;
    const auto& wanted = GolfCameraManager::instance()->uaCamera;
    if (!wanted || leftToDrift <= 0 || wanted->offsetMovementDivider == 0) return false;
    // Speed doesn't matter, only direction: in level flight a divider of 50 shifts the offset by
    // 0.02 feet a call.
    const Vec3 drift = projectOnPlane(normalized(ball->velocity), up) / wanted->offsetMovementDivider;
    node().get<FollowOffset>()->offset += drift;
    leftToDrift -= glm::length(drift);
    return false;
}

}
