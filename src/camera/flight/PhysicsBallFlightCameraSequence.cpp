/*
 * Chases a rolling ball at a fixed distance, then swings around it until the hole lies straight
 * ahead. lateUpdate() moves the camera by state; onBallStopped switches from following to turning,
 * and the done event is raised when the turn is finished or not needed.
 */
#include "camera/flight/PhysicsBallFlightCameraSequence.h"

namespace Game {

static const ComponentClass<PhysicsBallFlightCameraSequence> physicsBallFlightCameraSequence(
    "PhysicsBallFlightCameraSequence");

void PhysicsBallFlightCameraSequence::Setup() {
    constexpr float field = 50;
    constexpr Vec3 start{0, 16.5f, 1};  // from the ball
    GolfCameraSequence::Setup();
    ownCamera->depth = -2;  // behind the others until it is played
    setFov(field);
    node().setPosition(ball->position() + start);
    state = State::FollowBall;
    // Dropping the earlier subscription keeps a repeated Setup() from handling one stop twice.
    Ball::events().onBallStopped.unsubscribe(this);
    Ball::events().onBallStopped.subscribe(this, [this](Ball& stopped) {
        if (ball == &stopped && state == State::FollowBall) turnToHole();
    });
    lateUpdate();
}

void PhysicsBallFlightCameraSequence::turnToHole() {
    constexpr float straight = 1;  // degrees
    const Vec3 place = ball->position();
    left =
        signedAngle(projectOnPlane(place - node().position(), up), projectOnPlane(ball->holePosition - place, up), up);
    whole = std::abs(left);
    state = whole > straight ? State::AlignWithHole : State::Idle;
    if (state == State::Idle) RaiseDoneEvent();
}

void PhysicsBallFlightCameraSequence::lateUpdate() {
    constexpr float distance = 6, above = 0.4f, duration = 4 / 3.0f;  // feet, seconds
    if (state == State::Idle || !ball || sequenceCancelled) return;
    const Vec3 place = ball->position();
    if (state == State::FollowBall) {
        // Turning first and then backing off along the new view lets the camera trail 6 feet
        // behind the ball, whichever way it bends.
        node().setRotation(lookRotation(place - node().position()));
        node().setPosition(place - node().forward() * distance + up * above);
        return;
    }
    // Every turn takes 4/3 seconds, so 90 degrees go at 67.5 a second. The last step equals what
    // is left, so left becomes exactly 0.
    const float most = whole / duration * world().time.delta, turn = glm::clamp(left, -most, most);
    const Quat around = rotation(turn, up);
    node().setPosition(place + around * (node().position() - place));
    node().setRotation(around * node().rotation());
    left -= turn;
    if (left != 0) return;
    state = State::Idle;
    RaiseDoneEvent();
}

}
