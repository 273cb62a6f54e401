/*
 * Searches for the power of a shot by bisection, one simulation at a time. Each call of iterate
 * either waits for the running simulation to settle or has judge narrow the bracket and then
 * starts the next flight. The first flight uses the highest power, to learn whether the target can
 * be reached at all.
 */
#include "physics/finders/ArcFinder.h"

#include "physics/shots/ShotDefault.h"
#include "physics/simulation/SimulationManager.h"

namespace Game {

ArcFinder::ArcFinder(const ShotSetupDataModel* model, float radius, const Vec3& source, const Vec3& target,
                     const Vec3& holePos, float successEpsilon)
    : source(source),
      target(target),
      holePos(holePos),
      config(BallSimConfig::createDefault()),
      successEpsilon(successEpsilon) {
    if (model) setup->copyFrom(*model);
    setup->shot = std::make_shared<ShotDefault>(source, target);
    config.type = BallSimType::Bounce;
    config.recordInternally = true;
    config.virtualTerrain = true;
    config.radius = radius;
    config.virtualHeight = target.y;
    const Vec3 way(target.x - source.x, 0, target.z - source.z);
    dir = normalized(way);
    targetDist = glm::length(way);
}

void ArcFinder::RaiseOnComplete() {
    completed = true;
    onComplete();
}

void ArcFinder::succeed(const Vec3& point, float power) {
    result = ShotFinderResult::Success;
    resultPoint = point;
    resultPower = power;
    RaiseOnComplete();
}

void ArcFinder::iterate() {
    ++iterations;
    if (result != ShotFinderResult::None) return;
    if (simulation) {
        if (!simulation->isSettled()) return;
        judge();
        if (result != ShotFinderResult::None) return;
    }
    // A negative highDist means that the flight at 1.5 has not been judged yet; after that the
    // middle of the bracket is tried, beginning with 1.
    setup->playerParameters.power = highDist < 0 ? high : middle;
    simulation = SimulationManager::instance()->simulate("ArcFind", config, setup, source, holePos);
}

void ArcFinder::judge() {
    const Vec3 point = simulation->position();
    // Distance is measured along the horizontal line to the target, so a sideways miss does not
    // count.
    const float along = (point.x - source.x) * dir.x + (point.z - source.z) * dir.z;
    // A ball that ended below the target's height is no hit, and in the bisection it counts as too
    // short.
    const bool isBelow = point.y < config.virtualHeight;
    if (!isBelow && std::abs(targetDist - along) < successEpsilon) return succeed(point, setup->playerParameters.power);
    if (highDist < 0) {
        if (along < targetDist) return succeed(point, 1);
        highDist = along;
    } else {
        (isBelow || along < targetDist ? low : high) = middle;
        // If the flight at 1 goes too far, the bracket becomes 0 to 1 and 0.5 is next; if it falls
        // short, it becomes 1 to 1.5 and 1.25 is next.
        middle = (low + high) / 2;
        // Above 1, neighbouring floats lie further apart than the narrowest bracket, so the bracket might never close.
        constexpr float narrowest = 1e-7f;
        if (high - middle < narrowest || middle == low) return succeed(point, (middle + high) / 2);
    }
}

}
