#pragma once
#include <memory>

#include "physics/simulation/BallSimulation.h"
#include "physics/simulation/IIterable.h"

namespace Game {

// The power that carries the ball from one point to another along the straight line between them, over flat ground at
// the target's height. A target out of reach is a success too: with full power, and the point that the ball reached.
class ArcFinder final : public IIterable {
public:
    // `model` may be none: the set-up then is a new one. Feet.
    ArcFinder(const ShotSetupDataModel* model, float radius, const Vec3& source, const Vec3& target,
              const Vec3& holePos, float successEpsilon = 0.5f);

    // All its simulations run on this one. The owner may change it before the first step.
    const std::shared_ptr<ShotSetupDataModel> setup = std::make_shared<ShotSetupDataModel>();
    const Vec3 source, target, holePos;
    ShotFinderResult result = ShotFinderResult::None;
    Vec3 resultPoint;
    float resultPower = 0;
    int iterations = 0;  // calls of iterate

    void SetClub(const ClubParameters& club) { setup->clubParameters = club; }
    void SetSwing(const ShotParameters& swing) { setup->shotParameters = swing; }
    void SetLie(const TerrainParameters& lie) { setup->lieParameters = lie; }

    void iterate() override;
    bool isComplete() const override { return completed; }
    void RaiseOnComplete();
    const std::shared_ptr<BallSimulation>& sim() const { return simulation; }  // in flight, or none

private:
    void judge();
    void succeed(const Vec3& point, float power);

    BallSimConfig config;
    Vec3 dir;  // horizontal
    float targetDist;
    const float successEpsilon;
    float low = 0, middle = 1, high = 1.5f;
    float highDist = -1;  // where the ball went at the highest power, once known
    std::shared_ptr<BallSimulation> simulation;
    bool completed = false;
};

}
