#pragma once
#include "physics/finders/ShotFinder.h"
#include "physics/shots/ShotDefault.h"

// Searches along one line: the aim stays, they look for the power.
namespace Game {

// The power with which the ball comes to rest level with a target, seen across the line of play.
class ShotPowerFinder final : public ShotFinder {
public:
    static constexpr float MAX_POWER = 1;

    ShotPowerFinder(std::shared_ptr<ShotSetupDataModel> model, GolferBase& golfer, Ball& ball, const Vec3& target,
                    Duration maxTimeAllowed);

    // The simulation that ended nearest to the target's plane. None when the time was up before one had.
    Result execute() override;

    const Vec3& Target() const { return target; }
    void setTarget(const Vec3& newTarget);
    static float getSimPower(const BallSimulation& simulation) {
        return simulation.shotSetupData->playerParameters.power;
    }
    bool getTargetPlaneSide(const BallSimulation& simulation) const {
        return terrainTargetPlane.getSide(simulation.position());
    }
    float getDistanceToTargetPlane(const BallSimulation& simulation) const {
        return std::abs(terrainTargetPlane.distance(simulation.position()));
    }
    std::shared_ptr<BallSimulation> closestToTargetPlane(const std::shared_ptr<BallSimulation>& sim1,
                                                         const std::shared_ptr<BallSimulation>& sim2) const;
    float getSimTargetDistance(const BallSimulation& simulation) const {
        return glm::distance(simulation.position(), target);
    }
    float getSimOriginDistance(const BallSimulation& simulation) const {
        return glm::distance(simulation.position(), ballOrigin);
    }

private:
    struct Closest {
        float distance = 0, power = 0;
        std::shared_ptr<BallSimulation> sim;
    };

    void onSimComplete(const std::shared_ptr<BallSimulation>& simulation) override;
    void runSimulation(float power);
    bool isDoneWithSimulation(const BallSimulation& simulation) const;
    std::shared_ptr<BallSimulation> closest() const { return closestToTargetPlane(under.sim, over.sim); }

    const std::shared_ptr<ShotSetupDataModel> model;
    Vec3 target, ballOrigin;
    ShotPlane terrainTargetPlane;
    float targetDistance = 0;
    Closest under, over;  // short of the plane, and beyond it
    const Instant maxEndTime;
    Result promise;
};

// The power with which the ball ends as far from its start as the aim is. Answers by rejection: see
// NoShotFoundException.
class ShotAimPositionFinder final : public ShotFinder {
public:
    static constexpr float MIN_POWER = 0.1f, MAX_POWER = 1.1f, POWER_ITERATION_GAP_STOP = 0.00005f;
    static constexpr float MIN_DISTANCE_TO_STOP_SIMMING_AT = 5;  // feet

    // When the ball must not sink, this refuses shots that sink or end within a foot of the aim's distance.
    ShotAimPositionFinder(std::shared_ptr<ShotSetupDataModel> model, GolferBase& golfer, Ball& ball,
                          Duration maxTimeAllowed, bool allowedToSink);
    Result execute() override;

private:
    void onSimComplete(const std::shared_ptr<BallSimulation>& simulation) override;
    void runSimulation();
    void choosePower(bool isRefused, bool isShort);

    const std::shared_ptr<ShotSetupDataModel> model;
    const Vec3 target, ballOrigin;
    const bool allowedToSink;
    const Instant maxEndTime;
    float lowPower = MIN_POWER, currentPower = 0.6f, highPower = MAX_POWER;
    float bestGap = std::numeric_limits<float>::infinity();
    std::shared_ptr<BallSimulation> bestSim;
    Result promise;
};

// The strongest shot that ends well, on the green if it can.
class FarthestShotFinder final : public ShotFinder {
public:
    static constexpr float MIN_POWER = 0.1f, MAX_POWER = 1.02f, POWER_MODIFIER = 0.5f, LOWER_POWER_MODIFIER = 0.5f;
    static constexpr float MIN_POWER_GAP = 0.005f, SQR_DIST_DIFF_THRESHOLD = 4;  // square feet

    struct SimResult {
        explicit SimResult(std::shared_ptr<BallSimulation> simulation);
        std::shared_ptr<BallSimulation> sim;
        TerrainType terrainUnderBall;
        bool isSunk;
        float sqrDistTo(const Vec3& point) const;
        bool isOnGreen() const;
    };

    FarthestShotFinder(GolferBase& golfer, Duration maxTimeAllowed, std::optional<TerrainType> shotEndTerrain);
    Result execute() override;

    Vec3 getUpdatedAimPosition() const;  // the middle of the pins when the aim is on the green
    static bool isInHazard(const Vec3& point);
    bool isSimilarToPreviousShot(const BallSimulation& simulation) const;
    bool isShotDistGreaterThanAimDist(const SimResult& result) const;
    std::optional<SimResult> betterShot(const std::optional<SimResult>& a, const std::optional<SimResult>& b) const;

    const std::optional<TerrainType> shotEndTerrain;

private:
    void onSimComplete(const std::shared_ptr<BallSimulation>& simulation) override;
    void runSimulation();

    ShotSetupDataModel model;
    const TerrainType aimTerrain;
    const Duration maxTimeAllowed;
    Instant endTime;
    float lowPower = MIN_POWER, highPower = MAX_POWER, currentPower = 0.56f;
    std::optional<Vec3> previousSimBallPosition;
    std::optional<SimResult> bestSimResult;
    Result promise;
};

}
