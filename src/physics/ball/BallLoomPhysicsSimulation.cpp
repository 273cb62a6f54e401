/*
 * Runs one mini-golf shot by stepping the physics scene and copying the body's position, velocity
 * and spin into curState. The constructor claims the ball through runningSimulation and installs
 * the hooks that turn contacts into recorded collisions. Both the hooks and the checks in
 * advanceStep may end the shot through settle(). After that, complete() gives the ball back and
 * lets the scene step by itself again, while dropped() abandons a shot that still holds the ball.
 */
#include "physics/ball/BallLoomPhysicsSimulation.h"

#include "engine/world/World.h"
#include "physics/ball/BallLoomPhysics.h"
#include "physics/ball/MiniGolfCourse.h"
#include "physics/ground/GolfPhysicsUtils.h"

namespace Game {

namespace {

constexpr float longestMiniGolfShot = 30;  // seconds
constexpr float shownSpin = 1.5f;          // times the body's

}

BallLoomPhysicsSimulation::BallLoomPhysicsSimulation(std::string reason, const Vec3& pos, const BallSimConfig& config,
                                                     const Vec3& holePos,
                                                     std::shared_ptr<ShotSetupDataModel> shotSetupData,
                                                     std::vector<Vec3> allPinPositions,
                                                     BallLoomPhysics& ballLoomPhysics)
    : BallSimulation(std::move(reason), pos, config, holePos, std::move(shotSetupData), std::move(allPinPositions)),
      ball(&ballLoomPhysics) {
    // This pointer is the mark of ownership. A later shot overwrites it, and the older simulation
    // then leaves the ball alone because its comparisons fail.
    ball->runningSimulation = this;
    ball->hookToCollision([this](const RollingBody::Collision& other) { onCollisionEnter(other); });
    ball->hookToTrigger([this](const Collider& other) { onTriggerEnter(other); });
    ball->launchBall();
    scene.stepsByItself = false;
}

bool BallLoomPhysicsSimulation::advanceStep(bool) {
    auto* body = ball && ball->runningSimulation == this ? ball->body() : nullptr;
    if (!body) {  // the ball is gone, or plays another shot
        // curState keeps its last position here, as no step is taken and nothing is read from the
        // ball.
        settle(BallSimStop::Natural, BallSimState::Stopped);
        return false;
    }
    scene.step(simConfig.step);
    elapsed += simConfig.step;
    curState.position = ball->node().position();
    curState.velocity = body->velocity;
    curState.spin = body->angularVelocity * shownSpin;
    lastState = curState;
    updateClosestPositionToHole(curState.position);

    // A hook may already have settled the shot, in the cup or in water. Its stop reason must not
    // be replaced by the ones below.
    if (!isSettled()) {
        if (elapsed > longestMiniGolfShot)
            settle(BallSimStop::Over30Seconds, BallSimState::Stopped);
        else if (curState.position.y < VERTICAL_FALL_THROUGH_WORLD_THRESHOLD)
            settle(BallSimStop::FellThroughWorld, BallSimState::Stopped);
        else if (glm::length(curState.velocity) >= settleVelocity)
            nextSettleTime.reset();
        else if (!nextSettleTime)
            nextSettleTime = elapsed + settleTime;
        // Slow at 2.0 seconds sets the deadline to 2.5, and the first step past it ends the shot.
        // A single step at 0.15 or faster in between clears the deadline, so a ball that turns
        // round on a slope is not stopped.
        if (!isSettled() && nextSettleTime && elapsed > *nextSettleTime)
            settle(BallSimStop::Natural, BallSimState::Stopped);
    }
    // A ball can come to rest in the cup without having touched its bottom. The position then
    // decides, and stopReason stays as it was.
    if (isSettled() && curState.state == BallSimState::Stopped && isInCup(curState.position, getRadius())) {
        curState.state = BallSimState::InTheCup;
        curState.isSunk = true;
    }
    triggerTickAction();
    return false;
}

void BallLoomPhysicsSimulation::settle(BallSimStop reason, BallSimState state) {
    stopReason = reason;
    curState.state = state;
    curState.isSettled = true;
}

void BallLoomPhysicsSimulation::onCollisionEnter(const RollingBody::Collision& other) {
    triggerCollisionAction({other.impulse, other.other.material, other.other.owner});
    if (GolfPhysicsUtils::getSafePhysicsMaterialName(&other.other).find("CupBottom") == std::string_view::npos) return;
    settle(BallSimStop::NaturalInCup, BallSimState::InTheCup);
    curState.isSunk = true;
}

// Pads are recorded, too: players hear them when the ball rolls.
void BallLoomPhysicsSimulation::onTriggerEnter(const Collider& other) {
    const bool isWater = GolfPhysicsUtils::getSafePhysicsMaterialName(&other).find("Water") != std::string_view::npos;
    const MiniGolfBoost* pad = MiniGolfBoost::of(other);
    if (isWater || (pad && pad->canBoost))
        triggerCollisionAction({glm::length(ball->body()->velocity), other.material, other.owner});
    if (isWater) settle(BallSimStop::Natural, BallSimState::Stopped);
}

void BallLoomPhysicsSimulation::complete() {
    if (ball && ball->runningSimulation == this) {
        ball->clearHooks();
        ball->stopBall();
        // Released before the base class completes, because a listener called from there may
        // launch the next shot with the same ball.
        ball->runningSimulation = nullptr;
    }
    BallSimulation::complete();
    if (ball && !ball->runningSimulation) scene.stepsByItself = true;  // unless a listener has started the next shot
}

void BallLoomPhysicsSimulation::dropped() {
    if (ball && ball->runningSimulation == this) ball->abandonShot();
}

}
