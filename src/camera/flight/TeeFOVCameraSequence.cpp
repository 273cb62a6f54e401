#include "camera/flight/TeeFOVCameraSequence.h"

#include "camera/CameraGround.h"
#include "camera/GolfCameraManager.h"
#include "engine/math/Functions.h"

namespace Game {

static const ComponentClass<TeeFOVCameraSequence> teeFOVCameraSequence("TeeFOVCameraSequence");

void TeeFOVCameraSequence::created() {
    ShotPartCameraSequence::created();
    virtualCamera->onPlacing.subscribe(this, [this](float) { focusOnBall(); });
}

void TeeFOVCameraSequence::Setup() {
    ShotPartCameraSequence::Setup();
    takeLastView();
    virtualCamera->lookAt = nullptr;
    startBallPos = ball->position();
    time = hidden = 0;
    giveUp.reset();
}

void TeeFOVCameraSequence::Play() {
    goLive(Start::cut);
    virtualCamera->force(node().position(), node().rotation());
}

bool TeeFOVCameraSequence::isOver() {
    constexpr float lookAfter = 1, hiddenFor = 0.2f, patience = 3;  // seconds
    constexpr float lookFrom = 0.2f, slow = 0.1f;                   // feet; feet a second
    time += world().time.fixedStep;
    if (!virtualCamera->lookAt) {
        if (time < lookAfter && glm::distance(ball->position(), startBallPos) <= lookFrom) return false;
        virtualCamera->lookAt = &ball->node();
    }
    if (isBallInDownwardFlight() || bounces() > 0) return true;
    hidden = CameraGround::hides(node().position(), ball->position()) ? hidden + world().time.fixedStep : 0;
    if (hidden > hiddenFor) return true;
    if (glm::length(ball->velocity) >= slow)
        giveUp.reset();
    else if (!giveUp)
        giveUp = time + patience;
    return giveUp && time > *giveUp;
}

// The picture never shows more than so many feet at the ball.
void TeeFOVCameraSequence::focusOnBall() {
    constexpr float highest = 150;
    if (!ball || !virtualCamera->lookAt) return;
    const float distance = glm::distance(ball->position(), node().position());
    if (distance > 0)
        virtualCamera->field = std::min(virtualCamera->field, 2 * arcTangent(highest / 2 / distance) * toDegrees);
}

}
