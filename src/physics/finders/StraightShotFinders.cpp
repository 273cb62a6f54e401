/*
 * Finds a shot's power by simulating, judging where the ball ended and simulating again with
 * another power. In each finder execute starts the first simulation and returns a promise;
 * onSimComplete then narrows a range of powers and either starts the next simulation or answers
 * that promise. The finders differ in their measure: distance to a plane through the target,
 * distance from the start compared with the aim's, or the best valid shot. They also differ in
 * their answer, since ShotAimPositionFinder rejects even when it has found a good shot.
 */
#include "physics/finders/StraightShotFinders.h"

#include "engine/random/Random.h"
#include "engine/world/World.h"
#include "physics/ground/BoundaryManager.h"
#include "physics/ground/TerrainUtils.h"

namespace Game {

// --- ShotPowerFinder

ShotPowerFinder::ShotPowerFinder(std::shared_ptr<ShotSetupDataModel> model, GolferBase& golfer, Ball& ball,
                                 const Vec3& target, Duration maxTimeAllowed)
    : ShotFinder(golfer, ball), model(std::move(model)), maxEndTime(now() + maxTimeAllowed) {
    setTarget(target);
}

// The plane and the distance are taken from where the ball lies now, so they hold only while it
// stays there. Set a new target before execute, which copies the distance into both bounds.
void ShotPowerFinder::setTarget(const Vec3& newTarget) {
    target = newTarget;
    ballOrigin = ball->position();
    terrainTargetPlane = ShotDefault(ballOrigin, target).getTerrainTargetPlane(target);
    targetDistance = glm::distance(target, ballOrigin);
}

ShotFinder::Result ShotPowerFinder::execute() {
    // A miss has to be smaller than the whole way to the target before it is kept as a bound.
    under.distance = over.distance = targetDistance;
    runSimulation(MAX_POWER);
    return promise;
}

void ShotPowerFinder::runSimulation(float power) {
    // Time is checked only between simulations, so one that is already running may end after the
    // limit.
    if (now() >= maxEndTime) return promise.resolve(closest());
    Candidate candidate{"ShotPowerFind", target, power, target};
    candidate.ignoreFlag = true;
    simulate(*model, candidate);
}

std::shared_ptr<BallSimulation> ShotPowerFinder::closestToTargetPlane(
    const std::shared_ptr<BallSimulation>& sim1, const std::shared_ptr<BallSimulation>& sim2) const {
    if (!sim1 || !sim2) return sim1 ? sim1 : sim2;
    return getDistanceToTargetPlane(*sim1) < getDistanceToTargetPlane(*sim2) ? sim1 : sim2;
}

bool ShotPowerFinder::isDoneWithSimulation(const BallSimulation& simulation) const {
    constexpr float nearEnough = 2, samePower = 0.001f;  // feet
    if (simulation.shouldStopBasedOnError()) return false;
    const float power = getSimPower(simulation);
    // Besides a near hit, a power that repeats one of the bounds ends the search: halving has then
    // closed the range to under 0.001 and another run would tell nothing new.
    return getDistanceToTargetPlane(simulation) < nearEnough || std::abs(power - under.power) < samePower ||
           std::abs(power - over.power) < samePower;
}

void ShotPowerFinder::onSimComplete(const std::shared_ptr<BallSimulation>& simulation) {
    // A simulation that comes in after the promise was answered is dropped, so there is one
    // answer.
    if (!simulation->isSettled() || !promise.isPending()) return;
    if (isDoneWithSimulation(*simulation)) {
        auto best = closest();
        return promise.resolve(best ? best : simulation);
    }
    const float power = getSimPower(*simulation), distance = getDistanceToTargetPlane(*simulation);
    const bool isShort = getTargetPlaneSide(*simulation);
    Closest& side = isShort ? under : over;
    // A bound is replaced only by a nearer miss on its own side of the plane.
    if (distance < side.distance) side = {distance, power, simulation};
    // Halves the way to the other side's power. If power 1 went 60 feet beyond a target 200 feet
    // away, 0.5 comes next; if that ends 80 feet short, the next is (0.5 + 1) / 2 = 0.75.
    runSimulation((power + (isShort ? over : under).power) / 2);
}

// --- ShotAimPositionFinder

ShotAimPositionFinder::ShotAimPositionFinder(std::shared_ptr<ShotSetupDataModel> model, GolferBase& golfer, Ball& ball,
                                             Duration maxTimeAllowed, bool allowedToSink)
    : ShotFinder(golfer, ball),
      model(std::move(model)),
      target(this->model->aimPosition),
      ballOrigin(ball.position()),
      allowedToSink(allowedToSink),
      maxEndTime(now() + maxTimeAllowed) {}

ShotFinder::Result ShotAimPositionFinder::execute() {
    runSimulation();
    return promise;
}

void ShotAimPositionFinder::runSimulation() {
    Candidate candidate{"ShotAimPositionFinder", target, currentPower, ball->holePosition};
    candidate.ignoreFlag = true;
    simulate(*model, candidate);
}

void ShotAimPositionFinder::onSimComplete(const std::shared_ptr<BallSimulation>& simulation) {
    constexpr float tooGood = 1;  // feet
    if (simulation->shouldStopBasedOnError())
        return promise.reject(NoShotFoundException(simulation, stopReasonName(*simulation)));
    // Only distances from the start are compared, so a ball that drifted sideways can still match.
    // With the aim 200 feet away and the ball at rest after 197, the gap is 3, which is near
    // enough to stop.
    const float shot = glm::distance(ballOrigin, simulation->position()), aim = glm::distance(ballOrigin, target);
    const float gap = std::abs(shot - aim);
    // Refused shots never become the best one and never end the search by their gap. Only an error
    // or the time limit can stop a run of them.
    const bool isRefused = !allowedToSink && (gap < tooGood || simulation->isSunk());
    if (!isRefused) {
        if (gap < bestGap) bestGap = gap, bestSim = simulation;
        if (gap < MIN_DISTANCE_TO_STOP_SIMMING_AT || std::abs(highPower - lowPower) < POWER_ITERATION_GAP_STOP)
            return promise.reject(NoShotFoundException(simulation, stopReasonName(*simulation)));
    }
    if (now() > maxEndTime) {
        if (bestSim) return promise.reject(NoShotFoundException(bestSim, "Not ideal shot, using best we can do"));
        return promise.reject(NoShotFoundException(simulation, "Out of time"));
    }
    // Reached only while time is left, so both the halving and the random moves are bounded by
    // maxEndTime.
    choosePower(isRefused, shot < aim);
    runSimulation();
}

void ShotAimPositionFinder::choosePower(bool isRefused, bool isShort) {
    constexpr float samePower = 0.00001f;
    // Plain halving: from 0.6 within 0.1 to 1.1, a short shot makes 0.6 the low end and 0.85 the
    // next power, a long one makes it the high end and 0.35 the next.
    if (!isRefused) {
        (isShort ? lowPower : highPower) = currentPower;
        currentPower = ((isShort ? highPower : lowPower) + currentPower) / 2;
        return;
    }
    // Too good a shot: search somewhere else.
    const float luck = World::current().part<Random>().unit();
    // Once the low end has been raised, it is moved back towards the minimum. With luck 0.5, a low
    // end of 0.6 becomes 0.35, and a current power of 0.85 becomes 0.6.
    if (std::abs(lowPower - MIN_POWER) > samePower) {
        lowPower = MIN_POWER + luck * (lowPower - MIN_POWER);
        currentPower = (currentPower + lowPower) / 2;
    } else {
        // With the low end still at the minimum, the high end moves instead: up if it was lowered
        // before, else down near the minimum. From 0.6 with luck 0.5 and an untouched range, it
        // drops to 0.15 and the next power is 0.375.
        if (std::abs(highPower - MAX_POWER) > samePower)
            highPower += luck * (MAX_POWER - highPower);
        else
            highPower = MIN_POWER + luck / 10 * (highPower - MIN_POWER);
        currentPower = (highPower + currentPower) / 2;
    }
}

// --- FarthestShotFinder

FarthestShotFinder::SimResult::SimResult(std::shared_ptr<BallSimulation> simulation)
    : sim(std::move(simulation)),
      terrainUnderBall(getTerrainAtTargetPosition(sim->position())),
      isSunk(sim->isSunk()) {}
float FarthestShotFinder::SimResult::sqrDistTo(const Vec3& point) const {
    const Vec3 apart = sim->position() - point;
    return glm::dot(apart, apart);
}
bool FarthestShotFinder::SimResult::isOnGreen() const { return TerrainUtils::isGreen(terrainUnderBall); }

FarthestShotFinder::FarthestShotFinder(GolferBase& golfer, Duration maxTimeAllowed,
                                       std::optional<TerrainType> shotEndTerrain)
    : ShotFinder(golfer, *golfer.ball),
      shotEndTerrain(shotEndTerrain),
      model(*golfer.shotSetupData),
      aimTerrain(getTerrainAtTargetPosition(model.aimPosition + Vec3(0, 2, 0))),
      maxTimeAllowed(maxTimeAllowed) {
    // Needs aimTerrain, which was looked up from the aim as it was given. The change stays in this
    // finder's own model.
    model.aimPosition = getUpdatedAimPosition();
}

Vec3 FarthestShotFinder::getUpdatedAimPosition() const {
    const auto& hole = World::current().part<CurrentHole>();
    if (!TerrainUtils::isGreen(aimTerrain) || !hole.hole) return model.aimPosition;
    // Lifted by 10 feet for the terrain lookup, then put back on the ground. If the middle of the
    // pins is not on green, the given aim stays.
    const Vec3 middle = hole.pinsCenter + Vec3(0, 10, 0);
    return TerrainUtils::isGreen(getTerrainAtTargetPosition(middle)) ? computePositionOnGround(middle)
                                                                     : model.aimPosition;
}

bool FarthestShotFinder::isInHazard(const Vec3& point) {
    const auto& hole = World::current().part<CurrentHole>();
    return hole.boundaryManager && hole.boundaryManager->isPointInHazard(point);
}

ShotFinder::Result FarthestShotFinder::execute() {
    // The clock starts here, not in the constructor as in the other two finders.
    endTime = now() + maxTimeAllowed;
    runSimulation();
    return promise;
}

void FarthestShotFinder::runSimulation() {
    Candidate candidate{"FarthestShotFinder", model.aimPosition, currentPower, ball->holePosition};
    // The club's stat counts as a percentage of the largest forward angle.
    candidate.forwardAngle = std::clamp(
        golfer->getClubStat(ClubStatType::TopSpin) / 100 * SpinnaBounceParameters::MaxForwardSpinAngle, 0.0f, 3.92f);
    simulate(model, candidate);
}

bool FarthestShotFinder::isSimilarToPreviousShot(const BallSimulation& simulation) const {
    if (!previousSimBallPosition) return false;
    const Vec3 apart = simulation.position() - *previousSimBallPosition;
    // Squared lengths spare the root: 4 square feet means the ball ended within 2 feet of the last
    // one.
    return glm::dot(apart, apart) < SQR_DIST_DIFF_THRESHOLD;
}
bool FarthestShotFinder::isShotDistGreaterThanAimDist(const SimResult& result) const {
    return glm::distance(result.sim->position(), ball->position()) > glm::distance(model.aimPosition, ball->position());
}

std::optional<FarthestShotFinder::SimResult> FarthestShotFinder::betterShot(const std::optional<SimResult>& a,
                                                                            const std::optional<SimResult>& b) const {
    // A green beats everything else; two on the green compare by nearness to the hole, two off it
    // by distance from the ball. On a tie the second argument wins, so onSimComplete keeps the
    // earlier best.
    if (!a || !b) return a ? a : b;
    if (a->isOnGreen() != b->isOnGreen()) return a->isOnGreen() ? a : b;
    if (a->isOnGreen()) return a->sqrDistTo(ball->holePosition) < b->sqrDistTo(ball->holePosition) ? a : b;
    return a->sqrDistTo(ball->position()) > b->sqrDistTo(ball->position()) ? a : b;
}

void FarthestShotFinder::onSimComplete(const std::shared_ptr<BallSimulation>& simulation) {
    const bool isTimeUp = now() > endTime;
    if (!simulation->shouldStopBasedOnError()) {
        SimResult result(simulation);
        if (isValidShot(simulation.get())) {
            bestSimResult = betterShot(result, bestSimResult);
            // From 0.56 within 0.1 to 1.02, a valid shot raises the low end to 0.56 and 0.79 comes
            // next. An invalid one beyond the aim lowers the high end to 0.79, giving 0.445; an
            // invalid one short of it raises the low end only to 0.33, giving 0.675.
            lowPower = currentPower;
        } else if (isShotDistGreaterThanAimDist(result)) {
            highPower = (highPower + currentPower) * POWER_MODIFIER;
        } else {
            lowPower = (lowPower + currentPower) * LOWER_POWER_MODIFIER;
        }
        // Stops when more power no longer moves the resting place or the range is under 0.005.
        if (!isTimeUp && !isSimilarToPreviousShot(*simulation) && std::abs(highPower - lowPower) >= MIN_POWER_GAP) {
            previousSimBallPosition = simulation->position();
            currentPower = lowPower + (highPower - lowPower) * POWER_MODIFIER;
            return runSimulation();
        }
        if (bestSimResult) return promise.resolve(bestSimResult->sim);
    }
    promise.reject(NoShotFoundException(simulation, stopReasonName(*simulation)));
}

}
