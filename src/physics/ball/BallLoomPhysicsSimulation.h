#pragma once
#include "engine/physics/RollingBody.h"
#include "physics/simulation/BallSimulation.h"

namespace Game {

class BallLoomPhysics;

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
