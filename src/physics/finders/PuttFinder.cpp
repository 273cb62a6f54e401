/*
 * Searches by bisection for the power of a putt, one simulated roll at a time. iterate() is meant
 * to be called repeatedly: it starts a roll, returns while that has not settled, then lets judge()
 * narrow the range and starts the next. The first roll is at full power, to learn whether the
 * target can be reached. finish() ends the search, and later calls do nothing.
 */
#include "physics/finders/PuttFinder.h"

#include "physics/ground/GolfPhysicsUtils.h"
#include "physics/shots/ShotDefault.h"
#include "physics/simulation/SimulationManager.h"

namespace Game {

PuttFinder::PuttFinder(float radius, const Vec3& source, const Vec3& target, const Vec3& holePos, float successEpsilon)
    : config(BallSimConfig::createDefault()),
      source(source),
      holePos(holePos),
      dir(normalized(target - source)),
      targetDist(glm::distance(target, source)),
      successEpsilon(successEpsilon) {
    config.type = BallSimType::Putt;
    config.radius = radius;
    setup->shot = std::make_shared<ShotDefault>(target - source);
}

void PuttFinder::finish(ShotFinderResult with) {
    result = with;
    completed = true;
    onComplete();
}

void PuttFinder::iterate() {
    if (result != ShotFinderResult::None) return;
    if (sim) {
        if (!sim->isSettled()) return;
        judge();
        if (result != ShotFinderResult::None) return;
    }
    setup->playerParameters.power = knowsFullPower ? middle : high;
    sim = SimulationManager::instance()->simulate("PuttFind", config, setup, source, holePos);
}

void PuttFinder::judge() {
    constexpr float narrowest = 0.00001f;
    // Distance along the aimed line only; sideways drift does not count.
    const float along = glm::dot(sim->position() - source, dir);
    const bool isSunk = GolfPhysicsUtils::isInTheCup(sim->position());
    if (std::abs(targetDist - along) < successEpsilon && !isSunk) {
        resultPower = setup->playerParameters.power;
        return finish(ShotFinderResult::Success);
    }
    if (!knowsFullPower) {
        if (along < targetDist) return finish(ShotFinderResult::Fail);  // even full power stops short
        knowsFullPower = true;
        return;
    }
    (!isSunk && along < targetDist ? low : high) = middle;
    // Falling short at 0.5 makes low 0.5 and the next power 0.75; a roll that is sunk or long
    // lowers high instead.
    middle = (low + high) / 2;
    if (high - middle < narrowest) finish(ShotFinderResult::Fail);
}

}
