#include "physics/finders/DistanceShotFinders.h"

namespace Game {

static float gapToHole(const BallSimulation& simulation) {
    return glm::distance(simulation.position(), simulation.holePos);
}

bool DistanceShotFinder::isShotGoodEnough(const BallSimulation* simulation) const {
    return isTwoShotCheckOK(simulation) && isValidShot(simulation) && isGoodTargetPosition(simulation->position()) &&
           glm::distance(simulation->position(), model.aimPosition) <= maxDistance;
}

bool DonutShotFinder::playsToDistance() const {
    return setup->shotContext && setup->shotContext->aiRules == ShotContext::AiRules::DESIRED_DISTANCE;
}

bool DonutShotFinder::isValidShot(const BallSimulation* simulation) const {
    if (!playsToDistance()) return DistanceShotFinder::isValidShot(simulation);
    return simulation && (setup->isAllowedToSink || !simulation->isSunk());
}

bool DonutShotFinder::isShotGoodEnough(const BallSimulation* simulation) const {
    if (!playsToDistance()) return DistanceShotFinder::isShotGoodEnough(simulation);
    return isTwoShotCheckOK(simulation) && isValidShot(simulation) && isInside(gapToHole(*simulation));
}

bool DonutShotFinder::isNewShotBetter(const BallSimulation* oldSimulation, const BallSimulation* newSimulation) const {
    if (!playsToDistance()) return DistanceShotFinder::isNewShotBetter(oldSimulation, newSimulation);
    if (!newSimulation) return false;
    if (!oldSimulation) return true;
    const float oldGap = gapToHole(*oldSimulation), newGap = gapToHole(*newSimulation),
                middle = (minDistance + maxDistance) / 2;
    if (isInside(newGap) && !isInside(oldGap)) return true;
    return std::abs(newGap - middle) < std::abs(oldGap - middle);
}

bool MediumDistanceShotFinder::isShotGoodEnough(const BallSimulation* simulation) const {
    return isTwoShotCheckOK(simulation) && isValidShot(simulation) && isGoodTargetPosition(simulation->position()) &&
           getLandingPositionToAimDistance(*simulation) <= maxDistance;
}

std::string FullPowerShotFinderSetup::fullPowerText(const std::string& className) const {
    return clusterText(className) +
           "(ballLocationToUse=" + (ballLocationToUse ? std::string(enumText(*ballLocationToUse)) : "") + ")";
}

bool FullPowerShotFinder::isNewShotBetter(const BallSimulation* oldSimulation,
                                          const BallSimulation* newSimulation) const {
    if (!newSimulation) return false;
    if (!oldSimulation) return true;
    const int oldScore = getShotLandingScore(oldSimulation), newScore = getShotLandingScore(newSimulation);
    return oldScore == newScore ? gapToHole(*newSimulation) < gapToHole(*oldSimulation) : newScore > oldScore;
}

}
