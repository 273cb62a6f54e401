/*
 * Supplies the targets for the ring and grid searches, and the rules by which the distance and
 * full-power finders judge simulated shots. Targets are laid out around the aim point, varied at
 * random, filtered by terrain and put on the ground. When the filter leaves too little, both kinds
 * of list fall back to the aim point, so that the cluster search has a target to divide its time
 * and tries by. The judging methods mostly build on the checks of the cluster finder and add a
 * distance limit or another way to compare.
 */
#include "physics/finders/DistanceShotFinders.h"

#include "engine/random/Random.h"
#include "engine/world/World.h"
#include "physics/ground/TerrainUtils.h"

namespace Game {

static float randomBetween(float low, float high) { return World::current().part<Random>().between(low, high); }

void ShotFinderTargetList::putTargetsOnGround() {
    for (Vec3& target : targetList) target = computePositionOnGround(target);
}
void ShotFinderTargetList::removeBadTargetPositions(const std::function<bool(const Vec3&)>& isGood) {
    std::erase_if(targetList, [&](const Vec3& target) { return !isGood(target); });
}

Vec3 ShotFinderTargetList::getNearestPoint(int index) const {
    Vec3 nearest;
    float smallest = std::numeric_limits<float>::max();
    for (int i = 0; i < Count(); ++i) {
        if (i == index) continue;
        // Height counts in this distance, although the jitter derived from it only uses x and z.
        float distance = glm::distance(targetList[std::size_t(i)], targetList[std::size_t(index)]);
        if (distance < smallest) smallest = distance, nearest = targetList[std::size_t(i)];
    }
    return nearest;
}

// Finds one limit per axis for the whole list: the smallest gap between a point and its nearest
// neighbour. A single pair with equal x therefore brings the x limit to zero for all points.
void ShotFinderTargetList::getJitterMax(float& maxJitterX, float& maxJitterZ) const {
    maxJitterX = maxJitterZ = std::numeric_limits<float>::max();
    for (int i = 0; i < Count(); ++i) {
        Vec3 apart = getNearestPoint(i) - targetList[std::size_t(i)];
        maxJitterX = std::min(maxJitterX, std::abs(apart.x));
        maxJitterZ = std::min(maxJitterZ, std::abs(apart.z));
    }
}

float ShotFinderTargetList::getRandomJitterAmount(float jitterAmount) {
    // For a gap of 4 feet a point moves by at most 1.5 feet, so two neighbours moving towards each
    // other use up no more than 3 of the 4.
    constexpr float part = 0.375f;  // three quarters of half the way
    return randomBetween(-part * jitterAmount, part * jitterAmount);
}

void ShotFinderTargetList::addJitter() {
    float x, z;
    // The limits are taken once, before any point moves, so that earlier moves do not alter the
    // later ones.
    getJitterMax(x, z);
    for (Vec3& target : targetList) {
        target.x += getRandomJitterAmount(x);
        target.z += getRandomJitterAmount(z);
    }
}

int CircleClusterShotFinder::getTargetsFromRadius(float maxTargetDistance, int requestedNumTargets) {
    // Below 10 feet the size of the ring decides the count and the request is ignored.
    return maxTargetDistance < 3 ? 2 : maxTargetDistance < 5 ? 3 : maxTargetDistance < 10 ? 4 : requestedNumTargets;
}

std::vector<Vec3> CircleClusterShotFinder::getTargetList(int requestedNumTargets) {
    const Vec3 aim = model.aimPosition;
    // The ring's radius is the mean of the two distances, so 4 and 8 feet give 6. The random turn
    // keeps searches from repeating the same points.
    const Vec3 start =
        turned(normalized(ball->position() - aim) * ((minDistance + maxDistance) / 2), randomBetween(0, 360));
    const int count = getTargetsFromRadius(maxDistance, requestedNumTargets);
    ShotFinderTargetList list;
    // Points are spaced evenly: a count of 4 puts them at 0, 90, 180 and 270 degrees from the
    // start.
    for (int i = 0; i < count; ++i) list.Add(aim + turned(start, float(i) * 360 / float(count)));
    removeTargetsIfNecessary(list.targetList);
    if (list.targetList.empty()) list.Add(aim);
    list.putTargetsOnGround();
    return list.targetList;
}

void CircleClusterShotFinder::removeTargetsIfNecessary(std::vector<Vec3>& list) const {
    // Only with two shots or fewer left must the targets lie on the green, and the set-up can
    // switch that off.
    if (numShotsLeft() > 2 || !clusterSetup().removeNonGreenTargets) return;
    std::erase_if(list, [](const Vec3& target) { return !TerrainUtils::isGreen(getTerrainAtTargetPosition(target)); });
}

void CircleClusterShotFinder::addRandomnessToTargetList(std::vector<Vec3>& list) {
    if (list.size() < 2) return;
    // The spacing is read from the first two points before either is moved, and then serves for
    // the whole list.
    const float half = glm::distance(list[0], list[1]) / 2;
    for (Vec3& target : list) {
        target.x += randomBetween(-half, half);
        target.z += randomBetween(-half, half);
    }
}

std::vector<Vec3> RectangleClusterShotFinder::getTargetList(int requestedNumTargets) {
    constexpr int attempts = 10;
    const Vec3 aim = model.aimPosition, origin = ball->position(), toBall = origin - aim;
    const Vec3 groundAim = computePositionOnGround(aim);
    const float length = glm::length(toBall), size = (minDistance + maxDistance) / 2;
    // The request is rounded to a square grid, and half of that grid is enough. A request of 8
    // gives 3 per line, so 9 points, of which 4 must survive the filter.
    const int perLine = int(std::sqrt(float(requestedNumTargets)) + 0.5f), enough = perLine * perLine / 2;
    const Vec3 rightwards = normalized(glm::cross(toBall, engine::up)),
               leftwards = normalized(glm::cross(engine::up, toBall));
    ShotFinderTargetList list;
    for (int i = 0; i < attempts; ++i) {
        list.Clear();
        // Each attempt widens the grid. With a size of 20 and the ball 300 feet away, the half
        // width and half length are 20 and 30 feet at first, then 25 and 45.
        const float halfWidth = size + 5 * float(i), halfLength = 1.5f * size + 0.05f * float(i) * length;
        const Vec3 rightSide = aim + halfWidth * rightwards, leftSide = aim + halfWidth * leftwards;
        // Each side runs along its own line to the ball, so the grid narrows towards the ball.
        const Vec3 rightNear = normalized(origin - rightSide) * halfLength,
                   leftNear = normalized(origin - leftSide) * halfLength;
        createTargetMesh(list, perLine, leftSide - leftNear, rightSide - rightNear, rightSide + rightNear,
                         leftSide + leftNear);
        list.addJitter();
        list.putTargetsOnGround();
        // The filter comes last because jitter may carry a point onto other terrain; it must judge
        // the final positions.
        list.removeBadTargetPositions([](const Vec3& target) { return isGoodTargetPosition(target); });
        if (list.Count() >= enough) return list.targetList;
    }
    // The aim point is returned without the terrain filter, as the last resort after ten attempts.
    return {groundAim};
}

void RectangleClusterShotFinder::createTargetMesh(ShotFinderTargetList& list, int numTargetsPerLine,
                                                  const Vec3& farLeftCorner, const Vec3& farRightCorner,
                                                  const Vec3& nearRightCorner, const Vec3& nearLeftCorner) {
    for (int row = 0; row < numTargetsPerLine; ++row) {
        // Rows run from the far edge to the near one, both included. There must be at least two
        // per line, because the divisor here and in createTargetsAlongLine is one less.
        float t = float(row) / float(numTargetsPerLine - 1);
        createTargetsAlongLine(list, lerp(farLeftCorner, nearLeftCorner, t), lerp(farRightCorner, nearRightCorner, t),
                               numTargetsPerLine);
    }
}

void RectangleClusterShotFinder::createTargetsAlongLine(ShotFinderTargetList& list, const Vec3& start, const Vec3& end,
                                                        int numTargetsPerLine) {
    for (int i = 0; i < numTargetsPerLine; ++i) list.Add(lerp(start, end, float(i) / float(numTargetsPerLine - 1)));
}

static float gapToHole(const BallSimulation& simulation) {
    return glm::distance(simulation.position(), simulation.holePos);
}

bool DistanceShotFinder::isShotGoodEnough(const BallSimulation* simulation) const {
    // The two-shot check comes first since it turns away a null simulation, which the later terms
    // dereference.
    return isTwoShotCheckOK(simulation) && isValidShot(simulation) && isGoodTargetPosition(simulation->position()) &&
           glm::distance(simulation->position(), model.aimPosition) <= maxDistance;
}

bool DonutShotFinder::playsToDistance() const {
    return setup->shotContext && setup->shotContext->aiRules == ShotContext::AiRules::DESIRED_DISTANCE;
}

bool DonutShotFinder::isValidShot(const BallSimulation* simulation) const {
    if (!playsToDistance()) return DistanceShotFinder::isValidShot(simulation);
    // When playing to a distance, the base class's checks, the one for grass among them, are left
    // out: only a ball in the hole can make a shot invalid, and only if sinking is not allowed.
    return simulation && (setup->isAllowedToSink || !simulation->isSunk());
}

bool DonutShotFinder::isShotGoodEnough(const BallSimulation* simulation) const {
    if (!playsToDistance()) return DistanceShotFinder::isShotGoodEnough(simulation);
    // Here the gap is measured from the resting ball to the hole, not to the aim point.
    return isTwoShotCheckOK(simulation) && isValidShot(simulation) && isInside(gapToHole(*simulation));
}

bool DonutShotFinder::isNewShotBetter(const BallSimulation* oldSimulation, const BallSimulation* newSimulation) const {
    if (!playsToDistance()) return DistanceShotFinder::isNewShotBetter(oldSimulation, newSimulation);
    if (!newSimulation) return false;
    if (!oldSimulation) return true;
    const float oldGap = gapToHole(*oldSimulation), newGap = gapToHole(*newSimulation),
                middle = (minDistance + maxDistance) / 2;
    if (isInside(newGap) && !isInside(oldGap)) return true;
    // With distances of 10 and 20 the middle is 15, so a gap of 16 beats one of 12. Equal misses
    // keep the old shot.
    return std::abs(newGap - middle) < std::abs(oldGap - middle);
}

bool MediumDistanceShotFinder::isShotGoodEnough(const BallSimulation* simulation) const {
    // The terrain is judged where the ball rests, but the distance to the aim from the landing
    // position, which the set-up may place at the first bounce.
    return isTwoShotCheckOK(simulation) && isValidShot(simulation) && isGoodTargetPosition(simulation->position()) &&
           getLandingPositionToAimDistance(*simulation) <= maxDistance;
}

std::string FullPowerShotFinderSetup::ToString() const {
    return ClusterShotFinderSetup::ToString() +
           "(ballLocationToUse=" + (ballLocationToUse ? std::string(enumText(*ballLocationToUse)) : "") + ")";
}

bool FullPowerShotFinder::isNewShotBetter(const BallSimulation* oldSimulation,
                                          const BallSimulation* newSimulation) const {
    if (!newSimulation) return false;
    if (!oldSimulation) return true;
    const int oldScore = getShotLandingScore(oldSimulation), newScore = getShotLandingScore(newSimulation);
    // The landing score decides first; only on a tie does the resting ball nearer to the hole win,
    // and an exact tie keeps the old shot.
    return oldScore == newScore ? gapToHole(*newSimulation) < gapToHole(*oldSimulation) : newScore > oldScore;
}

}
