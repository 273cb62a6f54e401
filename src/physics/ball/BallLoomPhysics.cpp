/*
 * Simulates mini-golf shots with a rolling body in the physics scene. setup comes first, since it
 * adds that body. Making a simulation hooks it to the body's contacts, launches the ball and stops
 * the scene from stepping by itself, so that advanceStep alone drives it. complete and dropped
 * hand the stepping back. runningSimulation names the simulation that owns the ball, and one no
 * longer named there leaves the ball alone.
 */
#include "physics/ball/BallLoomPhysics.h"

#include "engine/world/World.h"
#include "physics/ball/Ball.h"
#include "physics/ball/MiniGolfCourse.h"
#include "physics/ground/GolfGameLayers.h"
#include "physics/ground/GolfPhysicsUtils.h"

namespace Game {

namespace {

const ComponentClass<BallLoomPhysics> ballLoomPhysics("BallLoomPhysics");

// How lively and how grippy a mini-golf course is.
struct MiniGolfMaterial {
    const char* name;
    float bounciness, friction;
};
constexpr float feltDrag = 0.1f, grassDrag = 1.5f;
constexpr float longestMiniGolfShot = 30;  // seconds
constexpr float shownSpin = 1.5f;          // times the body's
constexpr MiniGolfMaterial miniGolfMaterials[] = {
    {"MGGreen", 0.3f, 0.4f}, {"MGWall", 0.7f, 0.2f}, {"MGWallBouncy", 0.95f, 0.2f}, {"MGBumper", 1.3f, 0.2f}};

}

void BallLoomPhysics::setup(Ball& newBallController, const std::string& ballMat,
                            ICheckpointManager* checkpointManagerRef) {
    for (auto& known : miniGolfMaterials) {
        auto& material = PhysicMaterial::named(known.name);
        material.bounciness = known.bounciness, material.friction = known.friction;
    }
    ball = &newBallController;
    checkpointManager = checkpointManagerRef;
    auto& added = node().add<RollingBody>();
    // Until launchBall the physics must not move the ball, which follows its record or rests.
    added.isKinematic = true;
    added.mass = ballMass;
    added.drag = feltDrag;
    added.angularDrag = 1;
    added.layers = ~layerMask({GolfGameLayers::LAYER_FLAG});  // it is out when the ball comes
    added.collisionEntered.subscribe(this, [this](const RollingBody::Collision& collision) {
        feelGround(collision.other);
        // Copied before the call, because an action that ends in clearHooks could otherwise
        // destroy itself while it runs.
        if (auto action = collisionAction) action(collision);
    });
    added.triggerEntered.subscribe(this, [this](const Collider& other) { triggerEntered(other); });
    rigidBody = &added;
    if (auto* sphere = node().get<SphereCollider>()) sphere->material = ballMat, sphere->refresh();
}

// A ball that has left its lane soon comes to rest.
void BallLoomPhysics::feelGround(const Collider& ground) {
    // Other materials leave the drag alone: a ball on the fairway that hits a wall keeps 1.5 until
    // it touches MGGreen again.
    const auto name = GolfPhysicsUtils::getSafePhysicsMaterialName(&ground);
    if (name == "MGGreen")
        rigidBody->drag = feltDrag;
    else if (name.starts_with("Fairway"))
        rigidBody->drag = grassDrag;
}

// Pads used in the last shot are made ready even if no launch follows. A pad may have gone since
// then, hence the test.
void BallLoomPhysics::launchBall() {
    for (auto& boost : boostsUsed)
        if (boost) boost->reset();
    boostsUsed.clear();
    if (!ball || !rigidBody || !ball->shotSetupData) return;
    // Comes before the push, since a kinematic body does not react to forces.
    rigidBody->isKinematic = false;
    // The last shot may have ended on grass and left its higher drag behind.
    rigidBody->drag = feltDrag;
    rigidBody->addForce(ball->shotSetupData->getImpulse() * powerConversion);
}

void BallLoomPhysics::holdStill() {
    if (!rigidBody) return;
    rigidBody->velocity = rigidBody->angularVelocity = Vec3(0);
    rigidBody->isKinematic = true;
}

// Lets the playback take a step once the body is still.
void BallLoomPhysics::stopBall() {
    holdStill();
    if (ball) ball->updateFromRecorder();
}

// Ends a shot without completing it. With no shot running it does nothing, so the scene's stepping
// is not touched.
void BallLoomPhysics::abandonShot() {
    if (!std::exchange(runningSimulation, nullptr)) return;
    clearHooks();
    holdStill();
    world().part<PhysicsScene>().stepsByItself = true;
}

// Pads act while the shot is simulated. Checkpoints count afterwards, while the ball moves as the player sees it.
void BallLoomPhysics::triggerEntered(const Collider& other) {
    if (auto action = triggerAction) action(other);
    auto* part = dynamic_cast<Component*>(other.owner.get());
    if (!part || !rigidBody) return;
    auto name = GolfPhysicsUtils::getSafePhysicsMaterialName(&other);
    if (simulationRunning()) {
        auto* boost = MiniGolfBoost::of(other);
        if (!boost) return;
        // No force means that the pad does not push; it is then not marked as used either.
        if (auto force = boost->doBoost(normalized(rigidBody->velocity))) {
            rigidBody->addForce(*force);
            boost->onBoosted();
            boostsUsed.push_back(boost);
        }
    } else if (name == "MGCheckpoint" && checkpointManager) {
        if (auto* checkpoint = part->node().get<MiniGolfCheckpoint>())
            checkpointManager->onCheckpointReached(checkpoint->checkpointId);
    }
}

BallLoomPhysicsSimulation::BallLoomPhysicsSimulation(std::string reason, const Vec3& pos, const BallSimConfig& config,
                                                     const Vec3& holePos,
                                                     std::shared_ptr<ShotSetupDataModel> shotSetupData,
                                                     std::vector<Vec3> allPinPositions,
                                                     BallLoomPhysics& ballLoomPhysics)
    : BallSimulation(std::move(reason), pos, config, holePos, std::move(shotSetupData), std::move(allPinPositions)),
      ball(&ballLoomPhysics) {
    // Ownership is taken before the launch, and the hooks are set before it too, so that no
    // contact of this shot is missed. An earlier simulation of the same ball finds itself replaced
    // in its next step.
    ball->runningSimulation = this;
    ball->hookToCollision([this](const RollingBody::Collision& other) { onCollisionEnter(other); });
    ball->hookToTrigger([this](const Collider& other) { onTriggerEnter(other); });
    ball->launchBall();
    scene.stepsByItself = false;
}

bool BallLoomPhysicsSimulation::advanceStep(bool) {
    auto* body = ball && ball->runningSimulation == this ? ball->body() : nullptr;
    if (!body) {  // the ball is gone, or plays another shot
        settle(BallSimStop::Natural, BallSimState::Stopped);
        return false;
    }
    // The contact hooks run inside this call and may settle the shot. The checks below are skipped
    // then, so the reason they gave is kept.
    scene.step(simConfig.step);
    elapsed += simConfig.step;
    curState.position = ball->node().position();
    curState.velocity = body->velocity;
    curState.spin = body->angularVelocity * shownSpin;
    lastState = curState;
    updateClosestPositionToHole(curState.position);

    if (!isSettled()) {
        if (elapsed > longestMiniGolfShot)
            settle(BallSimStop::Over30Seconds, BallSimState::Stopped);
        else if (curState.position.y < VERTICAL_FALL_THROUGH_WORLD_THRESHOLD)
            settle(BallSimStop::FellThroughWorld, BallSimState::Stopped);
        else if (glm::length(curState.velocity) >= settleVelocity)
            nextSettleTime.reset();
        else if (!nextSettleTime)
            nextSettleTime = elapsed + settleTime;
        // The ball has to stay slow for the whole settleTime. If that were 1 and the ball became
        // slow at 4.00, it would settle in the first step after 5.00; one faster step in between
        // starts the wait anew.
        if (!isSettled() && nextSettleTime && elapsed > *nextSettleTime)
            settle(BallSimStop::Natural, BallSimState::Stopped);
    }
    // A ball that comes to rest inside the cup without having touched its bottom counts as sunk,
    // too.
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

// The contact is passed on before the shot is settled, whatever was hit; only the cup's bottom
// ends the shot.
void BallLoomPhysicsSimulation::onCollisionEnter(const RollingBody::Collision& other) {
    triggerCollisionAction({other.impulse, other.other.material, other.other.owner});
    if (GolfPhysicsUtils::getSafePhysicsMaterialName(&other.other).find("CupBottom") == std::string_view::npos) return;
    settle(BallSimStop::NaturalInCup, BallSimState::InTheCup);
    curState.isSunk = true;
}

// Pads are recorded, too: players hear them when the ball rolls.
void BallLoomPhysicsSimulation::onTriggerEnter(const Collider& other) {
    // Runs before triggerEntered asks the pad for its push, so the speed passed on is the one the
    // ball arrived with.
    const bool isWater = GolfPhysicsUtils::getSafePhysicsMaterialName(&other).find("Water") != std::string_view::npos;
    const MiniGolfBoost* pad = MiniGolfBoost::of(other);
    if (isWater || (pad && pad->canBoost))
        triggerCollisionAction({glm::length(ball->body()->velocity), other.material, other.owner});
    if (isWater) settle(BallSimStop::Natural, BallSimState::Stopped);
}

// The hooks go first, so that stopping the ball reports no more contacts. Ownership is given up
// before the base class completes, because a listener there may start the next shot.
void BallLoomPhysicsSimulation::complete() {
    if (ball && ball->runningSimulation == this) {
        ball->clearHooks();
        ball->stopBall();
        ball->runningSimulation = nullptr;
    }
    BallSimulation::complete();
    if (ball && !ball->runningSimulation) scene.stepsByItself = true;  // unless a listener has started the next shot
}

// An older simulation dropped after a new shot has begun must not stop that shot.
void BallLoomPhysicsSimulation::dropped() {
    if (ball && ball->runningSimulation == this) ball->abandonShot();
}

}
