#pragma once
#include <memory>

#include "physics/simulation/BallSimulation.h"
#include "physics/simulation/IIterable.h"

namespace Game {

// The power of a putt that rolls the ball to a given distance along its line and does not hole it.
class PuttFinder final : public IIterable {
public:
    PuttFinder(float radius, const Vec3& source, const Vec3& target, const Vec3& holePos, float successEpsilon);

    ShotFinderResult result = ShotFinderResult::None;
    float resultPower = 0;

    void SetClub(const ClubParameters& club) { setup->clubParameters = club; }
    void iterate() override;
    bool isComplete() const override { return completed; }

private:
    void judge();
    void finish(ShotFinderResult with);

    const std::shared_ptr<ShotSetupDataModel> setup = std::make_shared<ShotSetupDataModel>();
    BallSimConfig config;
    const Vec3 source, holePos;
    Vec3 dir;
    float targetDist;
    const float successEpsilon;
    float low = 0, middle = 0.5f, high = 1;
    bool knowsFullPower = false;
    std::shared_ptr<BallSimulation> sim;
    bool completed = false;
};

}
