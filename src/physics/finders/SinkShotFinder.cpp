/*
 * Finds a shot that holes the ball by simulating, measuring the path and correcting aim or power.
 * runSimulation() starts a try; onSimComplete() fills pathInfo and, unless the search ends, lets
 * findAngle() or adjustPower() change powers and targetAngle for the next. The two modes hand over
 * to each other as either power or aim proves to be off. Once a ball would have dropped into the
 * closed cup, solutionFound opens the cup for the runs that follow, and only a run that is really
 * sunk resolves the promise.
 */
#include "physics/finders/SinkShotFinder.h"

#include "core/math/MathUtil.h"
#include "physics/simulation/ShotRecorder.h"

namespace Game {

// Whether this piece of the path passes over the cup: seen from above, its line's nearest point to the cup lies on the
// piece and within the cup.
static bool passesOver(const Vec3& from, const Vec3& to, const Vec3& cup) {
    using MathUtil::stripY;
    const Vec3 way = stripY(to - from), toCup = stripY(cup - from);
    // A piece without length gives along = 0, so a resting ball counts when it lies within the
    // radius.
    const float square = glm::dot(way, way), along = square > 0 ? glm::dot(toCup, way) / square : 0;
    return along >= 0 && along <= 1 && glm::length(toCup - way * along) <= Cup::passedRadius;
}

// Without recorded snapshots sim is set but the measures keep their defaults. The argument is
// taken by value, so clear() cannot release it.
void BallSimPathInfo::set(std::shared_ptr<BallSimulation> simulation) {
    clear();
    sim = std::move(simulation);
    if (!sim || !sim->internalRecorder || !sim->internalRecorder->replay) return;
    const SnapshotList& snapshots = sim->internalRecorder->replay->getSnapshots();
    if (snapshots.empty()) return;
    const Vec3 start = startPosition(), hole = holePosition();
    const float toHole = distanceToTarget();
    furthestPointFromStart = start;
    float furthest = 0, closest = std::numeric_limits<float>::max();
    for (std::size_t i = 0; i + 1 < snapshots.size(); ++i) {
        const Vec3 p = snapshots[i]->position, q = snapshots[i + 1]->position, piece = q - p;
        const float length = glm::length(piece), from = glm::distance(p, start), to = glm::distance(q, start);
        totalPathLength += length;
        if (to > furthest) furthest = to, furthestPointFromStart = q;
        if (!angleAdjustPoint) {
            float part = 1;
            if (from < toHole && to > toHole) {
                // With the hole 20 feet away and a piece 4 feet long that leads from 18 to 22 feet
                // out, part is 0.5: the point lies halfway and 2 feet are added. Earlier pieces
                // count in full.
                part = std::clamp((toHole - from) / length, 0.0f, 1.0f);
                angleAdjustPoint = p + piece * part;
            }
            pathLengthUntilAngleAdjustPoint += part * length;
        }

        const Vec3 ahead = normalized(piece);
        if (const float along = glm::dot(hole - p, ahead); along >= 0 && along <= length) {
            const Vec3 nearest = p + ahead * along;
            const float distance = glm::length(MathUtil::stripY(nearest - hole));
            if (distance < closest) closest = distance, closestPointToHole = nearest;
        }
        if (!wasOverCup && passesOver(p, q, hole)) {
            wasOverCup = true;
            velocityOverCup = glm::length(snapshots[i]->velocity);
        }
    }
}

SinkShotFinder::SinkShotFinder(std::shared_ptr<SinkShotFinderSetup> setup)
    : ShotFinder(setup), model(*golfer->shotSetupData) {}

SinkShotFinder::SinkShotFinder(const ShotSetupDataModel& model, GolferBase& golfer, Duration maxTimeAllowed)
    : ShotFinder(std::make_shared<SinkShotFinderSetup>(std::nullopt, golfer, golfer.ball, maxTimeAllowed)),
      model(model) {}

ShotFinder::Result SinkShotFinder::execute() {
    simMode = SimMode::FINDING_ANGLE;
    currentTarget = ball->holePosition;
    // This is simulated time. At a sixtieth of a second for each try, 50 tries take 0.83 s, so
    // with 2 s allowed MAX_TRIES ends the search first.
    maxEndTime = now() + setup->maxTimeAllowed;
    runSimulation();
    return promise;
}

void SinkShotFinder::runSimulation() {
    ++numTries;
    Candidate candidate{"SinkShotFind", currentTarget, powers.current, ball->holePosition};
    candidate.type = golfer->isPutting() ? BallSimType::Putt : BallSimType::Full;
    candidate.ignoreFlag = true;
    candidate.ignoreOpenCup = !solutionFound;
    simulate(model, candidate);
}

void SinkShotFinder::onSimComplete(const std::shared_ptr<BallSimulation>& simulation) {
    const Instant end = now();
    pathInfo.set(simulation);
    if (simulation->shouldStopBasedOnError())
        return promise.reject(NoSinkShotFoundException(simulation, stopReasonName(*simulation)));
    // Checked before time and tries, so a ball holed on the last try still wins.
    if (simulation->isSunk()) return promise.resolve(simulation);
    const std::string tries = "[" + std::to_string(numTries) + " simulations]";
    if (end > maxEndTime)
        return promise.reject(NoSinkShotFoundException(
            bestSim, "Out of time after " + tries + ", ran out of time find a sink shot solution"));
    if (numTries >= MAX_TRIES)
        return promise.reject(NoSinkShotFoundException(
            bestSim, "Out of iterations after " + tries + ", couldn't find a sink shot solution"));

    const float gap = glm::distance(ball->holePosition, simulation->position());
    if (gap < bestGap) bestGap = gap, bestSim = simulation;

    if (simMode == SimMode::FINDING_ANGLE)
        findAngle(*simulation);
    else if (simMode == SimMode::ADJUSTING_POWER)
        adjustPower(*simulation);
    currentTarget = simulation->startPos + turned(simulation->holePos - simulation->startPos, targetAngle);
    // The accessors of pathInfo dereference sim, so they may be used only between set() and this
    // call.
    pathInfo.clear();
    runSimulation();
}

// On a steep green a ball that was hit too softly rolls back, past its start and further down than the hole is away.
bool SinkShotFinder::reachesHole() const {
    // hadEnoughPower() has to come first: without a point, ballToAngleAdjustPoint() would lead to
    // the origin.
    return pathInfo.hadEnoughPower() && glm::dot(pathInfo.ballToAngleAdjustPoint(), pathInfo.ballToTarget()) > 0;
}

void SinkShotFinder::findAngle(const BallSimulation& simulation) {
    constexpr float correction = -0.33f;  // of the ball's error
    auto& [high, low, current] = powers;
    if (!reachesHole()) {
        float& bound = high < MAX_POWER ? high : low;
        bound += (MAX_POWER - bound) * 0.02f;
        current = (low + high) / 2;
    } else if (!pathInfo.wasOverCup) {
        // A ball that passes 6 degrees off turns the aim about 2 degrees the other way, so the
        // error shrinks over several tries.
        targetAngle += correction * signedAngle(MathUtil::stripY(pathInfo.ballToTarget()),
                                                MathUtil::stripY(pathInfo.ballToAngleAdjustPoint()));
    } else if (simulation.willSinkIfCupIsOpen) {
        solutionFound = true;
    } else {
        // Reopens a range that may have been narrowed under an earlier aim. From the starting
        // powers low becomes 0.05, high stays 1.1 and the next power is 0.575.
        low /= 2;
        high = (high + MAX_POWER) / 2;
        current = (low + high) / 2;
        simMode = SimMode::ADJUSTING_POWER;
    }
}

void SinkShotFinder::adjustPower(const BallSimulation& simulation) {
    constexpr float shortRunOn = 3;        // feet beyond the hole's distance: power enough, it is the aim that is off
    constexpr float narrowest = 0.01f;     // of the powers between which it searches
    constexpr float sameDirection = 0.9f;  // cosine of the angle between ball and hole
    auto& [high, low, current] = powers;
    if (simulation.willSinkIfCupIsOpen) {
        solutionFound = true;
    } else if (reachesHole()) {
        // Stored before the range is cut, so that going back restores a power that reached the
        // hole. With high 1.1, low 0.05 and current 0.575 the next power is 0.3125.
        lastGoodPowers = powers;
        if (pathInfo.pathLengthAfterAngleAdjustPoint() < shortRunOn) {
            simMode = SimMode::FINDING_ANGLE;
        } else {
            high = current;
            current = (current + low) / 2;
        }
    } else if (high - low < narrowest) {
        goBackToFindingAngle();
    } else {
        low = current;
        current = (high + current) / 2;
        // Ending more than about 26 degrees off the hole's direction gives up this power: going
        // back replaces the values just set by the last good ones, if there are any.
        if (glm::dot(normalized(pathInfo.ballToLastPoint()), normalized(pathInfo.ballToTarget())) < sameDirection)
            goBackToFindingAngle();
    }
}

}
