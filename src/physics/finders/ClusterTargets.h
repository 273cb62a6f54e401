#pragma once
#include "physics/finders/ClusterShotFinder.h"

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

}
