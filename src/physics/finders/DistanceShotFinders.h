#pragma once
#include "physics/finders/ClusterShotFinder.h"

// The searches that computer golfers choose from. They differ in where they aim and in what they call good enough.
namespace Game {

// Points on the ground to aim at.
class ShotFinderTargetList {
public:
    std::vector<Vec3> targetList;

    void Add(const Vec3& point) { targetList.push_back(point); }
    void Clear() { targetList.clear(); }
    int Count() const { return int(targetList.size()); }

    void putTargetsOnGround();
    void removeBadTargetPositions(const std::function<bool(const Vec3&)>& isGood);
    // Moves each point a little, by less than half the way to its neighbours.
    void addJitter();
    void getJitterMax(float& maxJitterX, float& maxJitterZ) const;
    Vec3 getNearestPoint(int index) const;  // of the others; zero when there are none
    static float getRandomJitterAmount(float jitterAmount);
};

// Targets on a ring around the aim point.
class CircleClusterShotFinder : public ClusterShotFinder {
public:
    using ClusterShotFinder::ClusterShotFinder;
    std::vector<Vec3> getTargetList(int requestedNumTargets) override;
    static int getTargetsFromRadius(float maxTargetDistance, int requestedNumTargets);
    static void addRandomnessToTargetList(std::vector<Vec3>& list);

private:
    void removeTargetsIfNecessary(std::vector<Vec3>& list) const;
};

// Targets on a grid around the aim point, on fairway and green only. It widens until there are enough.
class RectangleClusterShotFinder : public ClusterShotFinder {
public:
    using ClusterShotFinder::ClusterShotFinder;
    std::vector<Vec3> getTargetList(int requestedNumTargets) override;
    static void createTargetMesh(ShotFinderTargetList& list, int numTargetsPerLine, const Vec3& farLeftCorner,
                                 const Vec3& farRightCorner, const Vec3& nearRightCorner, const Vec3& nearLeftCorner);
    static void createTargetsAlongLine(ShotFinderTargetList& list, const Vec3& start, const Vec3& end,
                                       int numTargetsPerLine);
};

// --- Comes to rest near the aim.
struct DistanceShotFinderSetup final : ClusterShotFinderSetup {
    DistanceShotFinderSetup(std::optional<ShotContext> context, GolferBase& golfer, Ref<Ball> ball, Duration time,
                            float maxDistance)
        : ClusterShotFinderSetup(std::move(context), golfer, ball, time, 0, maxDistance) {}
    std::string name() const override { return "DistanceShotFinder"; }
};
class DistanceShotFinder : public CircleClusterShotFinder {
public:
    using CircleClusterShotFinder::CircleClusterShotFinder;
    bool isShotGoodEnough(const BallSimulation* simulation) const override;
};

// --- Comes to rest between two distances: from the aim, or from the hole when the golfer plays to a distance.
struct DonutShotFinderSetup final : ClusterShotFinderSetup {
    DonutShotFinderSetup(std::optional<ShotContext> context, GolferBase& golfer, Ref<Ball> ball, Duration time,
                         float minDistance, float maxDistance)
        : ClusterShotFinderSetup(std::move(context), golfer, ball, time, minDistance, maxDistance) {
        shouldAddBackSpin = true;
        removeNonGreenTargets = false;
        ballLocationToUse = ShotFinderLocation::BALL_RESTING_POSITION;
    }
    std::string name() const override { return "DonutShotFinder"; }
};
class DonutShotFinder final : public DistanceShotFinder {
public:
    using DistanceShotFinder::DistanceShotFinder;
    bool isValidShot(const BallSimulation* simulation) const override;
    bool isShotGoodEnough(const BallSimulation* simulation) const override;
    bool isNewShotBetter(const BallSimulation* oldSimulation, const BallSimulation* newSimulation) const override;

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
    std::string name() const override { return "MediumDistanceShotFinder"; }
};
class MediumDistanceShotFinder : public RectangleClusterShotFinder {
public:
    using RectangleClusterShotFinder::RectangleClusterShotFinder;
    bool isShotGoodEnough(const BallSimulation* simulation) const override;
};

// --- The same for long shots, of which the one that ends nearest to the hole counts.
struct FullPowerShotFinderSetup : ClusterShotFinderSetup {
    FullPowerShotFinderSetup(std::optional<ShotContext> context, GolferBase& golfer, Ref<Ball> ball, Duration time,
                             float maxDistance, std::optional<ShotFinderLocation> location)
        : ClusterShotFinderSetup(std::move(context), golfer, ball, time, 0, maxDistance) {
        ballLocationToUse = location;
    }
    std::string name() const override { return "FullPowerShotFinder"; }
    std::string ToString() const override;
};
class FullPowerShotFinder : public MediumDistanceShotFinder {
public:
    using MediumDistanceShotFinder::MediumDistanceShotFinder;
    bool isNewShotBetter(const BallSimulation* oldSimulation, const BallSimulation* newSimulation) const override;
};

struct FullPowerShotFinderWithSpinSetup final : FullPowerShotFinderSetup {
    FullPowerShotFinderWithSpinSetup(std::optional<ShotContext> context, GolferBase& golfer, Ref<Ball> ball,
                                     Duration time, float maxDistance, std::optional<ShotFinderLocation> location)
        : FullPowerShotFinderSetup(std::move(context), golfer, ball, time, maxDistance, location) {
        shouldAddTopSpin = true;
    }
    std::string name() const override { return "FullPowerShotFinderWithSpin"; }
};
class FullPowerShotFinderWithSpin final : public FullPowerShotFinder {
public:
    using FullPowerShotFinder::FullPowerShotFinder;
};

}
