#pragma once
#include "physics/finders/ClusterTargets.h"

// The searches that computer golfers choose from. They differ in where they aim and in what they call good enough.
namespace Game {

// --- Comes to rest near the aim.
struct DistanceShotFinderSetup final : ClusterShotFinderSetup {
    DistanceShotFinderSetup(std::optional<ShotContext> context, GolferBase& golfer, Ref<Ball> ball, Duration time,
                            float maxDistance)
        : ClusterShotFinderSetup(std::move(context), golfer, ball, time, 0, maxDistance) {}
    std::string ToString() const override { return clusterText("DistanceShotFinderSetup"); }
};
class DistanceShotFinder : public CircleClusterShotFinder {
public:
    explicit DistanceShotFinder(std::shared_ptr<ClusterShotFinderSetup> setup)
        : CircleClusterShotFinder(std::move(setup)) {}
    bool isShotGoodEnough(const BallSimulation* simulation) const override;

protected:
    std::string className() const override { return "DistanceShotFinder"; }
};

// --- Comes to rest between two distances: from the aim, or from the hole when the golfer plays to a distance.
struct DonutShotFinderSetup final : ClusterShotFinderSetup {
    DonutShotFinderSetup(std::optional<ShotContext> context, GolferBase& golfer, Ref<Ball> ball, Duration time,
                         float minDistance, float maxDistance)
        : ClusterShotFinderSetup(std::move(context), golfer, ball, time, minDistance, maxDistance) {
        shouldAddBackSpin = true;
        removeNonGreenTargets = false;
    }
    std::string ToString() const override { return clusterText("DonutShotFinderSetup"); }
};
class DonutShotFinder final : public DistanceShotFinder {
public:
    explicit DonutShotFinder(std::shared_ptr<DonutShotFinderSetup> setup) : DistanceShotFinder(std::move(setup)) {}
    bool isValidShot(const BallSimulation* simulation) const override;
    bool isShotGoodEnough(const BallSimulation* simulation) const override;
    bool isNewShotBetter(const BallSimulation* oldSimulation, const BallSimulation* newSimulation) const override;

protected:
    std::string className() const override { return "DonutShotFinder"; }

private:
    bool playsToDistance() const;
    bool isInside(float gap) const { return gap > minDistance && gap < maxDistance; }
};

// --- Comes to rest near one of many places of fairway or green.
struct MediumDistanceShotFinderSetup final : ClusterShotFinderSetup {
    MediumDistanceShotFinderSetup(std::optional<ShotContext> context, GolferBase& golfer, Ref<Ball> ball, Duration time,
                                  float maxDistance)
        : ClusterShotFinderSetup(std::move(context), golfer, ball, time, 0, maxDistance) {
        shouldAddBackSpin = true;
        ballLocationToUse = ShotFinderLocation::BALL_RESTING_POSITION;
    }
    std::string ToString() const override { return clusterText("MediumDistanceShotFinderSetup"); }
};
class MediumDistanceShotFinder : public RectangleClusterShotFinder {
public:
    explicit MediumDistanceShotFinder(std::shared_ptr<ClusterShotFinderSetup> setup)
        : RectangleClusterShotFinder(std::move(setup)) {}
    bool isShotGoodEnough(const BallSimulation* simulation) const override;

protected:
    std::string className() const override { return "MediumDistanceShotFinder"; }
};

// --- The same for long shots, of which the one that ends nearest to the hole counts.
struct FullPowerShotFinderSetup : ClusterShotFinderSetup {
    FullPowerShotFinderSetup(std::optional<ShotContext> context, GolferBase& golfer, Ref<Ball> ball, Duration time,
                             float maxDistance, std::optional<ShotFinderLocation> location)
        : ClusterShotFinderSetup(std::move(context), golfer, ball, time, 0, maxDistance) {
        ballLocationToUse = location;
    }
    std::string ToString() const override { return fullPowerText("FullPowerShotFinderSetup"); }

protected:
    std::string fullPowerText(const std::string& className) const;
};
class FullPowerShotFinder : public MediumDistanceShotFinder {
public:
    explicit FullPowerShotFinder(std::shared_ptr<FullPowerShotFinderSetup> setup)
        : MediumDistanceShotFinder(std::move(setup)) {}
    bool isNewShotBetter(const BallSimulation* oldSimulation, const BallSimulation* newSimulation) const override;

protected:
    std::string className() const override { return "FullPowerShotFinder"; }
};

struct FullPowerShotFinderWithSpinSetup final : FullPowerShotFinderSetup {
    FullPowerShotFinderWithSpinSetup(std::optional<ShotContext> context, GolferBase& golfer, Ref<Ball> ball,
                                     Duration time, float maxDistance, std::optional<ShotFinderLocation> location)
        : FullPowerShotFinderSetup(std::move(context), golfer, ball, time, maxDistance, location) {
        shouldAddTopSpin = true;
    }
    std::string ToString() const override { return fullPowerText("FullPowerShotFinderWithSpinSetup"); }
};
class FullPowerShotFinderWithSpin final : public FullPowerShotFinder {
public:
    explicit FullPowerShotFinderWithSpin(std::shared_ptr<FullPowerShotFinderWithSpinSetup> setup)
        : FullPowerShotFinder(std::move(setup)) {}

protected:
    std::string className() const override { return "FullPowerShotFinderWithSpin"; }
};

}
