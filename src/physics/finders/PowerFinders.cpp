/*
 * Searches for shot power by trial simulations, spread over many calls of iterate so that no call
 * waits for a ball. PowerFinder starts a simulation, returns until it has settled, and lets the
 * derived judge either finish or narrow the bracket of powers for the next one. SpinArcFinder sits
 * on top: it runs whole arc searches one after another and corrects the launch direction between
 * them. Club, swing and lie must be set before the first step.
 */
#include "physics/finders/PowerFinders.h"

#include <stdexcept>

#include "physics/ground/GolfPhysicsUtils.h"
#include "physics/shots/ShotDefault.h"

namespace Game {

PowerFinder::PowerFinder(const char* reason, BallSimType type, float radius, const Vec3& source, const Vec3& way,
                         const Vec3& holePos, float successEpsilon, float fullPower, float secondPower)
    : source(source),
      holePos(holePos),
      config(BallSimConfig::createDefault()),
      dir(normalized(way)),
      targetDist(glm::length(way)),
      successEpsilon(successEpsilon),
      middle(secondPower),
      high(fullPower),
      reason(reason) {
    config.type = type;
    config.radius = radius;
}

// The flag goes up before the listeners run, so one that asks isComplete() gets true. For the same
// reason finish stores result and power first.
void PowerFinder::RaiseOnComplete() {
    completed = true;
    onComplete();
}

void PowerFinder::finish(ShotFinderResult with, float power) {
    result = with;
    resultPower = power;
    RaiseOnComplete();
}

void PowerFinder::iterate() {
    ++iterations;
    if (result != ShotFinderResult::None) return;
    if (simulation) {
        // The simulation shares the set-up, so the power below may change only after the ball has
        // settled.
        if (!simulation->isSettled()) return;
        judge();
        if (result != ShotFinderResult::None) return;
    }
    setup->playerParameters.power = knowsFullPower ? middle : high;
    simulation = SimulationManager::instance()->simulate(reason, config, setup, source, holePos);
}

// Keeps the wanted power between low and high. An arc starts with 0, 1 and 1.5: if 1 is short, the
// next try is 1.25; if it is too far, 0.5.
void PowerFinder::halve(bool isShort) {
    (isShort ? low : high) = middle;
    middle = (low + high) / 2;
}

ArcFinder::ArcFinder(const ShotSetupDataModel* model, float radius, const Vec3& source, const Vec3& target,
                     const Vec3& holePos, float successEpsilon)
    : PowerFinder("ArcFind", BallSimType::Bounce, radius, source, {target.x - source.x, 0, target.z - source.z},
                  holePos, successEpsilon, 1.5f, 1),
      target(target) {
    if (model) setup->copyFrom(*model);
    setup->shot = std::make_shared<ShotDefault>(source, target);
    config.recordInternally = true;
    config.virtualTerrain = true;
    config.virtualHeight = target.y;
}

void ArcFinder::judge() {
    // Above 1, neighbouring floats lie further apart than the narrowest bracket, so the bracket might never close.
    constexpr float narrowest = 1e-7f;
    resultPoint = simulation->position();
    // A ball that ended under the virtual ground counts as short, however far along the line it
    // is.
    const bool isBelow = resultPoint.y < config.virtualHeight;
    if (!isBelow && std::abs(targetDist - along()) < successEpsilon)
        return finish(ShotFinderResult::Success, setup->playerParameters.power);
    // The first shot flew with high, not middle, so it must not reach halve, which would move a
    // bound to a power not yet tried.
    if (!std::exchange(knowsFullPower, true)) {
        if (along() < targetDist) finish(ShotFinderResult::Success, 1);
        return;
    }
    halve(isBelow || along() < targetDist);
    // The midpoint of two neighbouring floats rounds to one of them; the two tests catch either
    // case. A closed bracket still counts as success.
    if (high - middle < narrowest || middle == low) finish(ShotFinderResult::Success, (middle + high) / 2);
}

PuttFinder::PuttFinder(float radius, const Vec3& source, const Vec3& target, const Vec3& holePos, float successEpsilon)
    : PowerFinder("PuttFind", BallSimType::Putt, radius, source, target - source, holePos, successEpsilon, 1, 0.5f) {
    setup->shot = std::make_shared<ShotDefault>(target - source);
}

void PuttFinder::judge() {
    constexpr float narrowest = 0.00001f;
    // A holed ball does not show how far it would have rolled, so it is never a success and halve
    // treats it as too long.
    const bool isSunk = GolfPhysicsUtils::isInTheCup(simulation->position());
    if (std::abs(targetDist - along()) < successEpsilon && !isSunk)
        return finish(ShotFinderResult::Success, setup->playerParameters.power);
    if (!std::exchange(knowsFullPower, true)) {
        if (along() < targetDist) finish(ShotFinderResult::Fail, 0);  // even full power stops short
        return;
    }
    halve(!isSunk && along() < targetDist);
    // The gap starts at 0.5 and halves each time, so the search gives up after 16 halvings, at
    // about 0.0000076.
    if (high - middle < narrowest) finish(ShotFinderResult::Fail, 0);
}

// There is no search between a miss and the next step either, so ask for the position or set-up
// once the finder is complete.
const ArcFinder& SpinArcFinder::current() const {
    if (!arcFinder) throw std::logic_error("no arc search has been started");
    return *arcFinder;
}

void SpinArcFinder::startSearch() {
    // Each search begins with a fresh set-up, so all values are put on again. The arc keeps its
    // own tolerance; epsilon here only judges the landing point.
    arcFinder = SimulationManager::instance()->findArc(nullptr, radius, source, target, holePos);
    PlayerParameters& player = arcFinder->setup->playerParameters;
    player.loftMod = loft;
    player.drawFade = drawfade;
    player.curl = curl;
    player.pushPull = resultPushPull;
    if (activeClub) arcFinder->SetClub(*activeClub);
    if (activeShot) arcFinder->SetSwing(*activeShot);
    if (activeLie) arcFinder->SetLie(*activeLie);
}

void SpinArcFinder::iterate() {
    if (isComplete()) return;
    if (!arcFinder) startSearch();
    // The arc is not stepped here, only watched until it has a result.
    if (arcFinder->result == ShotFinderResult::None) return;
    if (arcFinder->result == ShotFinderResult::Success) {
        const Vec3 reached = arcFinder->resultPoint - source, wanted = target - source;
        const Vec3 a = normalized(Vec3(reached.x, 0, reached.z)), b = normalized(Vec3(wanted.x, 0, wanted.z));
        const Vec3 miss = arcFinder->resultPoint - target;
        if (glm::length(Vec2(miss.x, miss.z)) <= epsilon) {
            result = SpinArcResult::Success;
            resultPower = arcFinder->resultPower;
            return onComplete();
        }
        // Angles add up because each arc was flown with the sum so far: after 4 and then -1
        // degrees, the third search launches at 3.
        resultPushPull += GolfPhysicsUtils::SignedAngle(a, b);
        // Misses 1 to 30 drop their arc so that the next step starts a new one; the 31st keeps it,
        // and the count below then ends in failure.
        if (iterCount + 1 < mostSearches) arcFinder = nullptr;  // the last one stays, for those who ask where it ended
    } else {
        result = SpinArcResult::Fail;
    }
    if (++iterCount == mostSearches) {
        result = SpinArcResult::Fail;
        onComplete();
    }
}

}
