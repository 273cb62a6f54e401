/*
 * Films the ball's departure with an eye that slides aside while its field narrows. At first it
 * holds the last camera's view; isOver, run in fixed steps, sets the target once the ball is away,
 * and that lets the placing callback begin. The same method ends the part when the ball descends,
 * bounces, stays hidden or hardly moves.
 */
#include "camera/flight/TeeFOVCameraSequence.h"

#include "camera/CameraGround.h"
#include "camera/GolfCameraManager.h"
#include "engine/math/Functions.h"

namespace Game {

static const ComponentClass<TeeFOVCameraSequence> teeFOVCameraSequence("TeeFOVCameraSequence");

void TeeFOVCameraSequence::created() {
    ShotPartCameraSequence::created();
    virtualCamera->onPlacing.subscribe(this, [this](float delta) {
        if (!ball || !virtualCamera->lookAt) return;
        // The eye moves first, because the field is worked out from its distance to the ball.
        stepAside(delta);
        focusOnBall();
    });
}

void TeeFOVCameraSequence::Setup() {
    ShotPartCameraSequence::Setup();
    takeLastView();
    virtualCamera->lookAt = nullptr;
    startBallPos = ball->position();
    time = hidden = going = 0;
    start = node().position();
    // Needs startBallPos and start, which are set above.
    beside = besideWay();
    giveUp.reset();
}

bool TeeFOVCameraSequence::isOver() {
    constexpr float lookAfter = 1, hiddenFor = 0.2f, patience = 3;  // seconds
    constexpr float lookFrom = 0.2f, slow = 0.1f;                   // feet; feet a second
    time += world().time.fixedStep;
    if (!virtualCamera->lookAt) {
        // Waits until the ball has moved more than 0.2 feet, but no longer than a second.
        if (time < lookAfter && glm::distance(ball->position(), startBallPos) <= lookFrom) return false;
        virtualCamera->lookAt = &ball->node();
    }
    if (isBallInDownwardFlight() || bounces() > 0) return true;
    // Only unbroken hiding adds up; one step with the ball in sight starts again from 0.
    hidden = CameraGround::hides(node().position(), ball->position()) ? hidden + world().time.fixedStep : 0;
    if (hidden > hiddenFor) return true;
    // A ball that turns slow at 4 seconds ends the part after 7, unless it gets faster before
    // then, which clears the limit.
    if (glm::length(ball->velocity) >= slow)
        giveUp.reset();
    else if (!giveUp)
        giveUp = time + patience;
    return giveUp && time > *giveUp;
}

// From right behind it, the ball's way is a dot in the sky; from a little aside and above one sees its arc.
Vec3 TeeFOVCameraSequence::besideWay() const {
    constexpr float aside = 5, above = 6, room = 1;  // feet
    const Vec3 ahead = normalized(projectOnPlane(startBallPos - start, up)), right = glm::cross(up, ahead);
    // Tries the right side, then the left, lifting the eye to at least a foot above the ground. If
    // the ground hides the ball from both, the eye stays at start.
    for (float side : {aside, -aside}) {
        Vec3 eye = start + right * side + up * above;
        if (const auto ground = CameraGround::below(eye)) eye.y = std::max(eye.y, ground->y + room);
        if (!CameraGround::hides(eye, startBallPos)) return eye;
    }
    return start;
}

void TeeFOVCameraSequence::stepAside(float delta) {
    constexpr float duration = 1.2f;  // seconds
    going += delta;
    node().setPosition(glm::mix(start, beside, glm::smoothstep(0.0f, duration, going)));
}

// The picture never shows more than so many feet at the ball.
void TeeFOVCameraSequence::focusOnBall() {
    constexpr float highest = 150;
    const float distance = glm::distance(ball->position(), node().position());
    // The field that spans 150 feet at the ball is 90 degrees from 75 feet away and about 28 from
    // 300. Taking the smaller value means it narrows but does not widen here.
    if (distance > 0)
        virtualCamera->field = std::min(virtualCamera->field, 2 * arcTangent(highest / 2 / distance) * toDegrees);
}

}
