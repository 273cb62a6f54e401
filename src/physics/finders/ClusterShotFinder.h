#pragma once
#include "physics/finders/ShotFinder.h"

namespace Game {

struct ClusterShotFinderSetup : ShotFinderSetup {
    static constexpr int DEFAULT_NUM_TARGETS = 8, DEFAULT_MAX_TOTAL_TRIES = 200;

    ClusterShotFinderSetup(std::optional<ShotContext> shotContext, GolferBase& golfer, Ref<Ball> ball,
                           Duration maxTimeAllowed, float minDistance, float maxDistance)
        : ShotFinderSetup(std::move(shotContext), golfer, ball, maxTimeAllowed),
          minDistance(minDistance),
          maxDistance(maxDistance) {}

    float minDistance, maxDistance;  // feet: the size of the cluster, and for some how near is near enough
    int numTargets = DEFAULT_NUM_TARGETS;
    int maxTotalTries = DEFAULT_MAX_TOTAL_TRIES;  // for the text only
    bool shouldAddTopSpin = false, shouldAddBackSpin = false;
    bool removeNonGreenTargets = true;

    std::string name() const override { return "ClusterShotFinder"; }
    std::string ToString() const override;
};

// Searches for a good approach that need not be perfect: works through a cluster of targets around the aim point,
// searches the power for each, and keeps the shot that ends best.
class ClusterShotFinder : public ShotFinder {
public:
    static constexpr float MIN_POWER = 0.1f, MAX_POWER = 1.02f, FIRST_POWER = 0.79f;

    explicit ClusterShotFinder(std::shared_ptr<ClusterShotFinderSetup> setup);

    std::vector<Vec3> targets;
    int currentTargetNum = 0;

    Result execute() override;
    bool isValidShot(const BallSimulation* simulation) const override;
    virtual bool isShotGoodEnough(const BallSimulation* simulation) const = 0;
    virtual int getShotLandingScore(const BallSimulation* simulation) const;
    virtual bool isNewShotBetter(const BallSimulation* oldSimulation, const BallSimulation* newSimulation) const;
    virtual std::vector<Vec3> getTargetList(int requestedNumTargets) = 0;

    // With two shots or fewer left, the ball must come down on the green within putting distance of the aim.
    bool isTwoShotCheckOK(const BallSimulation* simulation) const;
    Vec3 getBallLandingPosition(const BallSimulation& simulation) const;
    float getLandingPositionToAimDistance(const BallSimulation& simulation) const {
        return getLandingPositionToCustomPosition(simulation, model.aimPosition);
    }
    float getLandingPositionToCustomPosition(const BallSimulation& simulation, const Vec3& point) const {
        return glm::distance(getBallLandingPosition(simulation), point);
    }
    float getTopSpinToApply() const;
    float getBackSpinToApply() const;
    bool hasTriedAllTargets() const { return currentTargetNum >= int(targets.size()); }

protected:
    const ClusterShotFinderSetup& clusterSetup() const { return static_cast<const ClusterShotFinderSetup&>(*setup); }

    const ShotSetupDataModel model;  // the golfer's when the search began
    const Vec3 ballOrigin;
    const float minDistance, maxDistance;

private:
    void onSimComplete(const std::shared_ptr<BallSimulation>& simulation) override;
    void startTarget();
    void runSimulation(const Vec3& target);
    void adjustPower(const BallSimulation& simulation);
    Vec3 getAngleAdjustedTarget(const BallSimulation& simulation, const Vec3& target) const;

    Result promise;
    std::shared_ptr<BallSimulation> bestSim;
    float currentPower = FIRST_POWER, lowPower = MIN_POWER, highPower = MAX_POWER;
    bool atMinPower = false, atMaxPower = false;
    int numTries = 0, maxTriesPerTarget = 0;
    Duration timePerTarget{};
    Instant maxEndTime;
};

}
