#pragma once
#include <memory>
#include <optional>

#include "physics/simulation/BallSimulation.h"

namespace Game {

// What a recorded path did on its way to the hole. Feet.
struct BallSimPathInfo {
    BallSimPathInfo() = default;
    explicit BallSimPathInfo(std::shared_ptr<BallSimulation> simulation) { set(std::move(simulation)); }
    void clear() { *this = BallSimPathInfo(); }
    void set(std::shared_ptr<BallSimulation> simulation);

    std::shared_ptr<BallSimulation> sim;
    float totalPathLength = 0;
    float pathLengthUntilHole = 0;  // for callers; stays 0
    // The first point that is as far from the start as the hole; none when the ball fell short.
    std::optional<Vec3> angleAdjustPoint;
    float pathLengthUntilAngleAdjustPoint = 0;
    Vec3 closestPointToHole;  // seen from above; zero when the path never came level with it
    Vec3 furthestPointFromStart;
    bool wasOverCup = false;
    float velocityOverCup = 0;

    Vec3 startPosition() const { return sim->startPos; }
    Vec3 holePosition() const { return sim->holePos; }
    Vec3 endPosition() const { return sim->position(); }
    Vec3 ballToTarget() const { return holePosition() - startPosition(); }
    float distanceToTarget() const { return glm::length(ballToTarget()); }
    Vec3 ballToFurthestPoint() const { return furthestPointFromStart - startPosition(); }
    Vec3 ballToClosestPointToHole() const { return closestPointToHole - startPosition(); }
    Vec3 ballToAngleAdjustPoint() const { return angleAdjustPoint.value_or(Vec3()) - startPosition(); }
    Vec3 ballToLastPoint() const { return endPosition() - startPosition(); }
    float distanceToFurthestPoint() const { return glm::length(ballToFurthestPoint()); }
    float distanceToClosestPointToHole() const { return glm::length(ballToClosestPointToHole()); }
    float pathLengthAfterHole() const { return totalPathLength - pathLengthUntilHole; }
    float pathLengthAfterAngleAdjustPoint() const { return totalPathLength - pathLengthUntilAngleAdjustPoint; }
    bool hadEnoughPower() const { return angleAdjustPoint.has_value(); }
};

}
