/*
 * Runs a search over several targets as a chain of simulated shots. execute gets the targets from
 * the derived class and starts the first shot; onSimComplete then weighs each result, and either
 * moves on to the next target or corrects power and direction for another try at the same one. The
 * best shot so far is kept across targets, while the power bracket, try count and deadline start
 * afresh for each. The promise is settled once the targets run out, a shot will do early, or a
 * simulation stops with an error.
 */
#include "physics/finders/ClusterShotFinder.h"

#include "core/math/MathUtil.h"
#include "engine/text/PlainText.h"
#include "physics/ground/TerrainUtils.h"
#include "physics/simulation/ShotRecorder.h"

namespace Game {

std::string ClusterShotFinderSetup::ToString() const {
    return ShotFinderSetup::ToString() +
           formatted("(numTargets=%d)(maxTotalTries=%d)(minDistance=%.2f)(maxDistance=%.2f)(topSpin=%s)(backSpin=%s)",
                     numTargets, maxTotalTries, double(minDistance), double(maxDistance),
                     shouldAddTopSpin ? "True" : "False", shouldAddBackSpin ? "True" : "False");
}

ClusterShotFinder::ClusterShotFinder(std::shared_ptr<ClusterShotFinderSetup> setup)
    : ShotFinder(setup),
      model(*golfer->shotSetupData),
      ballOrigin(ball->position()),
      minDistance(setup->minDistance),
      maxDistance(setup->maxDistance) {}

ShotFinder::Result ClusterShotFinder::execute() {
    constexpr Duration shortestTime = 500ms;  // for one target
    constexpr int maxTries = 200;
    targets = getTargetList(clusterSetup().numTargets);
    const Vec3 hole = ball->holePosition;
    // Targets nearest the hole are tried first, which matters when the search ends before the list
    // does.
    std::stable_sort(targets.begin(), targets.end(),
                     [&](const Vec3& a, const Vec3& b) { return glm::distance(a, hole) < glm::distance(b, hole); });
    // The list must hold at least one target, since both divisions and targets[0] rely on it. With
    // 8 targets and 3 seconds, each share of 375 ms is raised to 500 ms, so the whole search may
    // outlast the time allowed.
    timePerTarget = std::max(setup->maxTimeAllowed / std::int64_t(targets.size()), shortestTime);
    // With 8 targets this gives 25 tries for each.
    maxTriesPerTarget = maxTries / int(targets.size());
    startTarget();
    runSimulation(targets[0]);
    return promise;
}

void ClusterShotFinder::startTarget() {
    numTries = 0;
    currentPower = FIRST_POWER, lowPower = MIN_POWER, highPower = MAX_POWER;
    // The deadline is only looked at when a simulation completes, so a running one is not cut
    // short by it.
    maxEndTime = now() + timePerTarget;
}

void ClusterShotFinder::runSimulation(const Vec3& target) {
    ++numTries;
    Candidate candidate{setup->name(), target, currentPower, ball->holePosition};
    // Top spin wins when both kinds are asked for.
    if (clusterSetup().shouldAddTopSpin)
        candidate.forwardAngle = getTopSpinToApply();
    else if (clusterSetup().shouldAddBackSpin)
        candidate.forwardAngle = getBackSpinToApply();
    simulate(model, candidate);
}

void ClusterShotFinder::onSimComplete(const std::shared_ptr<BallSimulation>& simulation) {
    constexpr float samePower = 0.00001f, narrowest = 0.001f;
    const Instant end = now();
    // An error ends the whole search, not just the current target. The exception carries the best
    // earlier shot, which may be none, except for the two reasons below, where it carries the
    // failed simulation itself.
    if (simulation->shouldStopBasedOnError()) {
        if (simulation->stopReason == BallSimStop::FellThroughWorld ||
            simulation->stopReason == BallSimStop::Over30Seconds)
            bestSim = simulation;
        return promise.reject(NoShotFoundException(bestSim, stopReasonName(*simulation)));
    }
    if (isNewShotBetter(bestSim.get(), simulation.get())) bestSim = simulation;
    atMinPower = std::abs(currentPower - MIN_POWER) < samePower;
    atMaxPower = std::abs(currentPower - MAX_POWER) < samePower;
    // Whichever limit is met first ends the target. The power bracket alone falls below 0.001 by
    // the tenth or twelfth result, depending on whether the first shot was short or long.
    const bool isTargetDone = numTries >= maxTriesPerTarget || end > maxEndTime || atMinPower || atMaxPower ||
                              highPower - lowPower < narrowest;
    if (isTargetDone) ++currentTargetNum;
    // This must come before targets is indexed below, because the number may just have moved past
    // the last target.
    if (hasTriedAllTargets()) return promise.resolve(bestSim);

    if (isValidShot(simulation.get()) && isShotGoodEnough(simulation.get())) {
        // A shot that is good enough becomes the best even if the comparison above preferred the
        // older one; later results are then compared with it.
        bestSim = simulation;
        // A golfer who wants no more than a bogey takes the first shot that will do.
        if (setup->shotContext && setup->shotContext->desiredStrokes > setup->shotContext->par)
            return promise.resolve(bestSim);
    }
    const Vec3 target = targets[std::size_t(currentTargetNum)];
    if (isTargetDone) {
        // A fresh start: what the last target's shot did says nothing about this one.
        startTarget();
        return runSimulation(target);
    }
    adjustPower(*simulation);
    runSimulation(getAngleAdjustedTarget(*simulation, target));
}

// Bisects the power by distance from the ball's origin alone. The first try at 0.79 is followed by
// 0.445 if it went too far, or by 0.905 if it fell short.
void ClusterShotFinder::adjustPower(const BallSimulation& simulation) {
    const float landed = glm::distance(ballOrigin, getBallLandingPosition(simulation));
    if (landed > glm::distance(ballOrigin, targets[std::size_t(currentTargetNum)])) {
        highPower = currentPower;
        currentPower = (lowPower + currentPower) / 2;
    } else {
        lowPower = currentPower;
        currentPower = (highPower + currentPower) / 2;
    }
}

// Turns the aim against half of the sideways error, seen from above, and keeps its distance. A
// ball that ended 10 degrees to one side of the target's line is next aimed 5 degrees to the
// other. The turn starts from the original target, so corrections do not pile up.
Vec3 ClusterShotFinder::getAngleAdjustedTarget(const BallSimulation& simulation, const Vec3& target) const {
    constexpr float correction = -0.5f;  // of the ball's error
    const Vec3 way = target - ballOrigin;
    return ballOrigin + turned(way, correction * signedAngle(MathUtil::stripY(way),
                                                             MathUtil::stripY(simulation.position() - ballOrigin)));
}

bool ClusterShotFinder::isValidShot(const BallSimulation* simulation) const {
    return ShotFinder::isValidShot(simulation) &&
           TerrainUtils::isGrass(getTerrainAtTargetPosition(simulation->position()));
}

bool ClusterShotFinder::isTwoShotCheckOK(const BallSimulation* simulation) const {
    if (!simulation || simulation->shouldStopBasedOnError()) return false;
    // Playing to a desired distance, or having more than two shots left, lifts the demand for the
    // green.
    if ((setup->shotContext && setup->shotContext->aiRules == ShotContext::AiRules::DESIRED_DISTANCE) ||
        numShotsLeft() > 2)
        return true;
    const Vec3 landing = getBallLandingPosition(*simulation);
    return TerrainUtils::isGreen(getTerrainAtTargetPosition(landing)) &&
           glm::distance(landing, model.aimPosition) <= maxPuttingDistanceFeet;
}

static const SnapshotData* firstCollision(const BallSimulation& simulation) {
    const auto& recorder = simulation.internalRecorder;
    return recorder && recorder->replay ? recorder->replay->getFirstCollision().get() : nullptr;
}

Vec3 ClusterShotFinder::getBallLandingPosition(const BallSimulation& simulation) const {
    switch (setup->ballLocationToUse.value_or(ShotFinderLocation::BALL_RESTING_POSITION)) {
        case ShotFinderLocation::BALL_RESTING_POSITION: return simulation.position();
        case ShotFinderLocation::FIRST_BOUNCE_POSITION:
            // A ball that touched nothing, such as one in the leaves of a tree, landed where it ended.
            if (const SnapshotData* bounce = firstCollision(simulation)) return bounce->position;
            return simulation.position();
    }
    throw std::out_of_range("ballLocationToUse");
}

// The resting place weighs ten times as much as the first bounce: terrain scores of 3 at rest and
// 2 at the bounce give 32. A ball that hit nothing gets no bounce part.
int ClusterShotFinder::getShotLandingScore(const BallSimulation* simulation) const {
    if (!simulation) return -100;
    if (!isValidShot(simulation)) return -50;
    int score = 10 * getTerrainScore(getTerrainAtTargetPosition(simulation->position()));
    if (const SnapshotData* bounce = firstCollision(*simulation))
        score += getTerrainScore(getTerrainAtTargetPosition(bounce->position));
    return score;
}

bool ClusterShotFinder::isNewShotBetter(const BallSimulation* oldSimulation,
                                        const BallSimulation* newSimulation) const {
    if (!newSimulation) return false;
    if (!oldSimulation) return true;
    const int oldScore = getShotLandingScore(oldSimulation), newScore = getShotLandingScore(newSimulation);
    if (oldScore != newScore) return newScore > oldScore;
    auto fromStart = [this](const BallSimulation& s) { return getLandingPositionToCustomPosition(s, s.startPos); };
    auto toHole = [this](const BallSimulation& s) { return getLandingPositionToCustomPosition(s, s.holePos); };
    // With equal scores, the new shot must win two of three votes: nearer to the aim, further from
    // the start, nearer to the hole. A tie in a measure gives no vote, so equal shots leave the
    // old one in place.
    const int votes =
        (getLandingPositionToAimDistance(*newSimulation) < getLandingPositionToAimDistance(*oldSimulation)) +
        (fromStart(*newSimulation) > fromStart(*oldSimulation)) + (toHole(*newSimulation) < toHole(*oldSimulation));
    return votes >= 2;
}

float ClusterShotFinder::getTopSpinToApply() const {
    // The club's stat is taken as a percentage of the largest angle, so 50 asks for half of it,
    // and the result is capped at 4.9.
    return std::clamp(golfer->getClubStat(ClubStatType::TopSpin) / 100 * SpinnaBounceParameters::MaxForwardSpinAngle,
                      0.0f, 4.9f);
}
float ClusterShotFinder::getBackSpinToApply() const {
    // The same scaling with the sign reversed: back spin is a negative forward angle, down to
    // -5.25.
    return -std::clamp(golfer->getClubStat(ClubStatType::BackSpin) / 100 * SpinnaBounceParameters::MaxBackSpinAngle,
                       0.0f, 5.25f);
}

}
