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
    added.isKinematic = true;
    added.mass = ballMass;
    added.drag = feltDrag;
    added.angularDrag = 1;
    added.layers = ~layerMask({GolfGameLayers::LAYER_FLAG});  // it is out when the ball comes
    added.collisionEntered.subscribe(this, [this](const RollingBody::Collision& collision) {
        feelGround(collision.other);
        if (auto action = collisionAction) action(collision);
    });
    added.triggerEntered.subscribe(this, [this](const Collider& other) { triggerEntered(other); });
    rigidBody = &added;
    if (auto* sphere = node().get<SphereCollider>()) sphere->material = ballMat, sphere->refresh();
}

// A ball that has left its lane soon comes to rest.
void BallLoomPhysics::feelGround(const Collider& ground) {
    const auto name = GolfPhysicsUtils::getSafePhysicsMaterialName(&ground);
    if (name == "MGGreen")
        rigidBody->drag = feltDrag;
    else if (name.starts_with("Fairway"))
        rigidBody->drag = grassDrag;
}

void BallLoomPhysics::launchBall() {
    for (auto& boost : boostsUsed)
        if (boost) boost->reset();
    boostsUsed.clear();
    if (!ball || !rigidBody || !ball->shotSetupData) return;
    rigidBody->isKinematic = false;
    rigidBody->drag = feltDrag;
    rigidBody->addForce(ball->shotSetupData->getImpulse() * powerConversion);
}

void BallLoomPhysics::holdStill() {
    if (!rigidBody) return;
    rigidBody->velocity = rigidBody->angularVelocity = Vec3(0);
    rigidBody->isKinematic = true;
}

void BallLoomPhysics::stopBall() {
    holdStill();
    if (ball) ball->updateFromRecorder();
}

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

}
