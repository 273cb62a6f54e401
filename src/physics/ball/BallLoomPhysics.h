#pragma once
#include <functional>

#include "engine/physics/RollingBody.h"
#include "physics/simulation/BallSimulation.h"

namespace Game {

using namespace engine;

class Ball;
class MiniGolfBoost;

// Told when the ball, as the player sees it, passes a checkpoint.
struct ICheckpointManager {
    virtual ~ICheckpointManager() = default;
    virtual void onCheckpointReached(const std::string& checkpointId) = 0;
};

// The mini-golf ball: a body that bounces and rolls by itself while its shot is simulated, and stands still otherwise.
class BallLoomPhysics : public Component {
public:
    static constexpr float ballMass = 1.5f, powerConversion = 78;

    void setup(Ball& newBallController, const std::string& ballMat, ICheckpointManager* checkpointManagerRef);
    // Pushes the ball during the next step. Pads that boosted the shot before work again.
    void launchBall();
    void stopBall();
    // Back to rest without having finished: the simulation was dropped.
    void abandonShot();

    void hookToCollision(std::function<void(const RollingBody::Collision&)> action) {
        collisionAction = std::move(action);
    }
    void hookToTrigger(std::function<void(const Collider&)> action) { triggerAction = std::move(action); }
    void clearHooks() { collisionAction = nullptr, triggerAction = nullptr; }

    // The simulation that owns the ball just now, or none.
    bool simulationRunning() const { return runningSimulation != nullptr; }
    const void* runningSimulation = nullptr;

    RollingBody* body() const { return rigidBody.get(); }
    Ball* ballController() const { return ball.get(); }
    const std::vector<Ref<MiniGolfBoost>>& usedBoosts() const { return boostsUsed; }

private:
    void destroyed() override { abandonShot(); }
    void holdStill();
    void feelGround(const Collider& ground);
    void triggerEntered(const Collider& other);

    std::function<void(const RollingBody::Collision&)> collisionAction;
    std::function<void(const Collider&)> triggerAction;
    std::vector<Ref<MiniGolfBoost>> boostsUsed;
    ICheckpointManager* checkpointManager = nullptr;
    Ref<RollingBody> rigidBody;
    Ref<Ball> ball;
};

// A mini-golf shot: recorded, played back and followed like any other, but moved by the ball's own body. While it runs,
// the world's bodies move with its steps alone.
class BallLoomPhysicsSimulation final : public BallSimulation {
public:
    static constexpr float settleTime = 0.5f;       // seconds below the speed, until the ball counts as at rest
    static constexpr float settleVelocity = 0.15f;  // feet a second

    BallLoomPhysicsSimulation(std::string reason, const Vec3& pos, const BallSimConfig& config, const Vec3& holePos,
                              std::shared_ptr<ShotSetupDataModel> shotSetupData, std::vector<Vec3> allPinPositions,
                              BallLoomPhysics& ballLoomPhysics);
    ~BallLoomPhysicsSimulation() override { dropped(); }

    bool advanceStep(bool stopOnState) override;
    void complete() override;
    void dropped() override;

private:
    void onCollisionEnter(const RollingBody::Collision& other);
    void onTriggerEnter(const Collider& other);
    void settle(BallSimStop reason, BallSimState state);

    Ref<BallLoomPhysics> ball;
    std::optional<float> nextSettleTime;
};

}
