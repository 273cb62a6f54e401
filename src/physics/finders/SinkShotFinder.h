#pragma once
#include "physics/finders/ShotFinder.h"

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

// Raised by SinkShotFinder only.
struct NoSinkShotFoundException final : NoShotFoundException {
    using NoShotFoundException::NoShotFoundException;
};

struct SinkShotFinderSetup final : ShotFinderSetup {
    using ShotFinderSetup::ShotFinderSetup;
    std::string name() const override { return "SinkShotFinder"; }
};

// Searches for a shot that holes the ball. With full power and the cup closed it turns the aim until the ball rolls
// over the cup, then takes power away until it would drop, and plays that shot once more with the cup open.
class SinkShotFinder final : public ShotFinder {
public:
    static constexpr float MIN_POWER = 0.1f, MAX_POWER = 1.1f;
    static constexpr int MAX_TRIES = 50;
    enum class SimMode { NONE, FINDING_ANGLE, ADJUSTING_POWER, DONE };

    explicit SinkShotFinder(std::shared_ptr<SinkShotFinderSetup> setup);
    SinkShotFinder(const ShotSetupDataModel& model, GolferBase& golfer, Duration maxTimeAllowed);

    Result execute() override;

private:
    struct Powers {
        float high = 0, low = 0, current = 0;
    };

    void onSimComplete(const std::shared_ptr<BallSimulation>& simulation) override;
    void runSimulation();
    bool reachesHole() const;
    void findAngle(const BallSimulation& simulation);
    void adjustPower(const BallSimulation& simulation);
    void goBackToFindingAngle() { powers = lastGoodPowers.value_or(powers), simMode = SimMode::FINDING_ANGLE; }

    const ShotSetupDataModel model;
    Result promise;
    SimMode simMode = SimMode::NONE;
    Powers powers{MAX_POWER, MIN_POWER, MAX_POWER};
    std::optional<Powers> lastGoodPowers;  // of the last simulation that reached the hole while the power was adjusted
    float targetAngle = 0;                 // degrees that the aim has been turned about the ball
    Vec3 currentTarget;
    std::shared_ptr<BallSimulation> bestSim;
    float bestGap = std::numeric_limits<float>::infinity();
    Instant maxEndTime;
    int numTries = 0;
    bool solutionFound = false;  // the next one runs with the cup open
    BallSimPathInfo pathInfo;
};

}
