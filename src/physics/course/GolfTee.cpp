/*
 * Sets a ball on its tee peg and lets the peg fly when that ball is hit. positionTeeAndBall() ties
 * the peg to one ball and holds it still; the launch event then frees it, fixedUpdate() moves it
 * step by step, and hideLater() puts it away. The kinematic flag separates the two states: while
 * it is set, fixedUpdate() does nothing.
 */
#include "physics/course/GolfTee.h"

#include "engine/math/Functions.h"
#include "physics/course/CourseParts.h"

namespace Game {

static const ComponentClass<GolfTee> golfTeeClass("GolfTee");

void GolfTee::created() {
    teeHeight = top && bottom ? top->position().y - bottom->position().y : 0;
    rigidbody.isKinematic = true;
    // Nothing in this class switches the node on again, so that is up to its users;
    // handleBallLaunch() ignores a hit while the tee is inactive.
    node().setActive(false);
}

// Also before the first frame: a ball may be struck in the frame in which the tee appears.
void GolfTee::listen() {
    // Both started() and positionTeeAndBall() come here; a second subscription would push the peg
    // twice.
    if (isListening) return;
    isListening = true;
    Ball::events().onBallLaunch.subscribe(this, [this](Ball& launched) { handleBallLaunch(launched); });
}

void GolfTee::setIsPlayer(bool isPlayer) {
    if (auto* details = node().get<DetailLevelsApi>())
        details->applySettings((isPlayer ? playerLOD : opponentLOD).get());
}

void GolfTee::setTeeShadowVisibility(bool enable) {
    enableShadow = enable;
    if (projectedShadow) projectedShadow->setActive(enable);
}

static void holdStill(GolfTee::Body& peg) {
    peg.isKinematic = true;
    peg.velocity = peg.angularVelocity = Vec3(0);
}

void GolfTee::positionTeeAndBall(const Vec3& teePosition, Ball& ballToPlace) {
    ball = &ballToPlace;
    setTeeShadowVisibility(true);
    ball->placeBallAtPosition(teePosition);
    stopAllRoutines();  // the peg may still be flying away from an earlier shot
    holdStill(rigidbody);
    rigidbody.useGravity = false;
    // Read before the ball is raised, as peg and ball are both measured from here. With the ball's
    // middle at height 10.07, a radius of 0.07 and 0.02 to sink, the peg's node goes to 9.98 and
    // the ball to 10.07 plus teeHeight.
    const Vec3 resting = ball->position();
    node().setPosition(resting - engine::up * (ball->getRadius() + amountToSinkTeeIntoGround));
    node().setRotation(Quat(1, 0, 0, 0));
    ball->node().setPosition(resting + engine::up * teeHeight);
    listen();
    OnTeePlaced()(*this);
}

void GolfTee::handleBallLaunch(Ball& launched) {
    // The event tells of every ball's launch, so those of other balls are passed over.
    if (ball != &launched || !node().isActive()) return;
    Vec3 impulse, spin;
    const auto& recorder = launched.shotRecorder;
    // A recorded shot takes its start from the replay's first moment, before any setup data is
    // asked.
    if (recorder && recorder->replay && recorder->replay->snapshotCount() > 0) {
        impulse = recorder->replay->getVelocityAtTime(0);
        spin = recorder->replay->getSpinAtTime(0);
    } else if (launched.shotSetupData) {
        const ShotImpulseSpin launch = launched.shotSetupData->getImpulseAndSpin();
        impulse = launch.impulse;
        spin = launch.spin;
    }
    rigidbody.isKinematic = false;
    rigidbody.useGravity = true;
    rigidbody.velocity += impulse * HIT_FACTOR / rigidbody.mass;
    rigidbody.angularVelocity += spin * SPIN_FACTOR / rigidbody.mass;
    startRoutine(hideLater());
    setTeeShadowVisibility(false);
}

void GolfTee::fixedUpdate() {
    if (rigidbody.isKinematic) return;
    constexpr float step = FrameTime::fixedStep;
    if (rigidbody.useGravity) rigidbody.velocity += world().part<PhysicsScene>().gravity * step;
    node().setPosition(node().position() + rigidbody.velocity * step);
    // The vector's direction is the axis and its length the speed: 6 radians a second over a step
    // of 0.02 s turn the peg by 0.12 radians, about 6.9 degrees.
    const float turn = glm::length(rigidbody.angularVelocity) * step * toDegrees;
    node().setRotation(rotation(turn, rigidbody.angularVelocity) * node().rotation());
}

// A new placing must stop this routine, or it would hide the tee under the next ball.
Routine GolfTee::hideLater() {
    co_await wait(TEE_FLY_TIME);
    disableTee();
}

void GolfTee::disableTee() {
    node().setActive(false);
    holdStill(rigidbody);
}

bool GolfTee::isSeenByCamera() const {
    const auto& cameras = CourseParts::current().cameras;
    return cameras && cameras->isInView(node().position());
}

}
