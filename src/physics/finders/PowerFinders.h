#pragma once
#include "physics/simulation/SimulationManager.h"

namespace Game {

// The power with which a ball goes as far along a straight line as its target is: looked for with full power first, then
// by halves.
class PowerFinder : public IIterable {
public:
    // All its simulations run on this one. The owner may change it before the first step.
    const std::shared_ptr<ShotSetupDataModel> setup = std::make_shared<ShotSetupDataModel>();
    const Vec3 source, holePos;
    ShotFinderResult result = ShotFinderResult::None;
    float resultPower = 0;
    int iterations = 0;  // calls of iterate

    void SetClub(const ClubParameters& club) { setup->clubParameters = club; }

    void iterate() override;
    bool isComplete() const override { return completed; }
    void RaiseOnComplete();
    const std::shared_ptr<BallSimulation>& sim() const { return simulation; }  // in flight, or none

protected:
    // `way` leads from the source to the target. The powers are those of the first shot and of the second.
    PowerFinder(const char* reason, BallSimType type, float radius, const Vec3& source, const Vec3& way,
                const Vec3& holePos, float successEpsilon, float fullPower, float secondPower);

    virtual void judge() = 0;  // the simulation that has settled
    float along() const { return glm::dot(simulation->position() - source, dir); }
    void halve(bool isShort);
    void finish(ShotFinderResult with, float power);

    BallSimConfig config;
    const Vec3 dir;
    const float targetDist, successEpsilon;
    float low = 0, middle, high;
    bool knowsFullPower = false;  // how far the ball goes with that
    std::shared_ptr<BallSimulation> simulation;

private:
    const char* reason;
    bool completed = false;
};

// The power that carries the ball from one point to another, over flat ground at the target's height. A target out of
// reach is a success too: with full power, and the point that the ball reached.
class ArcFinder final : public PowerFinder {
public:
    // `model` may be none: the set-up then is a new one. Feet.
    ArcFinder(const ShotSetupDataModel* model, float radius, const Vec3& source, const Vec3& target,
              const Vec3& holePos, float successEpsilon = 0.5f);

    const Vec3 target;
    Vec3 resultPoint;

    void SetSwing(const ShotParameters& swing) { setup->shotParameters = swing; }
    void SetLie(const TerrainParameters& lie) { setup->lieParameters = lie; }

private:
    void judge() override;
};

// The power of a putt that rolls the ball to a given distance and does not hole it.
class PuttFinder final : public PowerFinder {
public:
    PuttFinder(float radius, const Vec3& source, const Vec3& target, const Vec3& holePos, float successEpsilon);

private:
    void judge() override;
};

enum class SpinArcResult { None, Fail, Success };

// How far a shot with this loft, draw or fade and curl must be pushed or pulled to land on its target. Each try is an
// arc search; the launch turns by the angle of the last one's miss.
class SpinArcFinder final : public IIterable {
public:
    static constexpr int mostSearches = 31;

    SpinArcFinder(const Vec3& source, const Vec3& target, const Vec3& holePos, float radius, float loft, float drawfade,
                  float curl, float epsilon)
        : source(source),
          target(target),
          holePos(holePos),
          radius(radius),
          loft(loft),
          drawfade(drawfade),
          curl(curl),
          epsilon(epsilon) {}

    void SetClub(const ClubParameters& club) { activeClub = club; }
    void SetSwing(const ShotParameters& swing) { activeShot = swing; }
    void SetLie(const TerrainParameters& lie) { activeLie = lie; }

    SpinArcResult Result() const { return result; }
    float ResultPower() const { return resultPower; }
    float ResultPushPull() const { return resultPushPull; }  // degrees
    // Throws std::logic_error before the first search.
    Vec3 ResultPos() const { return current().resultPoint; }
    // With the set-up of the current search.
    void fillShotSetupData(ShotSetupDataModel& setup) const { setup.copyFrom(*current().setup); }

    void iterate() override;
    bool isComplete() const override { return result != SpinArcResult::None; }

private:
    const ArcFinder& current() const;
    void startSearch();

    const Vec3 source, target, holePos;
    const float radius, loft, drawfade, curl, epsilon;
    std::optional<ClubParameters> activeClub;
    std::optional<ShotParameters> activeShot;
    std::optional<TerrainParameters> activeLie;
    std::shared_ptr<ArcFinder> arcFinder;
    int iterCount = 0;  // searches that ended
    SpinArcResult result = SpinArcResult::None;
    float resultPushPull = 0, resultPower = 0;
};

}
