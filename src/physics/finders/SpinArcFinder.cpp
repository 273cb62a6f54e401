/*
 * Repeats arc searches from source to target, feeding the horizontal heading error of each landing
 * back into the push or pull until one lands within epsilon. A call of iterate starts a search if
 * none is held, then returns while that has no result, or judges it. The summed push or pull
 * outlives the single searches, while the power is taken over only on success.
 */
#include "physics/finders/SpinArcFinder.h"

#include <stdexcept>

#include "physics/ground/GolfPhysicsUtils.h"
#include "physics/simulation/SimulationManager.h"

namespace Game {

const ArcFinder& SpinArcFinder::current() const {
    if (!arcFinder) throw std::logic_error("no arc search has been started");
    return *arcFinder;
}
Vec3 SpinArcFinder::ResultPos() const { return current().resultPoint; }
void SpinArcFinder::fillShotSetupData(ShotSetupDataModel& setup) const { setup.copyFrom(*current().setup); }

void SpinArcFinder::startSearch() {
    arcFinder = SimulationManager::instance()->findArc(nullptr, radius, source, target, holePos);
    PlayerParameters& player = arcFinder->setup->playerParameters;
    player.loftMod = loft;
    player.drawFade = drawfade;
    player.curl = curl;
    // Carries the correction summed over the earlier tries; the first search starts at 0.
    player.pushPull = resultPushPull;
    if (activeClub) arcFinder->SetClub(*activeClub);
    if (activeShot) arcFinder->SetSwing(*activeShot);
    if (activeLie) arcFinder->SetLie(*activeLie);
}

void SpinArcFinder::iterate() {
    if (isComplete()) return;
    if (!arcFinder) startSearch();
    if (arcFinder->result == ShotFinderResult::None) return;
    if (arcFinder->result == ShotFinderResult::Success) {
        const Vec3 reached = arcFinder->resultPoint - source, wanted = target - source;
        // Height is dropped, so a slope between source and target does not count as an angle.
        const Vec3 a = normalized(Vec3(reached.x, 0, reached.z)), b = normalized(Vec3(wanted.x, 0, wanted.z));
        const Vec3 miss = arcFinder->resultPoint - target;
        if (glm::length(Vec2(miss.x, miss.z)) <= epsilon) {
            result = SpinArcResult::Success;
            resultPower = arcFinder->resultPower;
            return onComplete();
        }
        // Corrections add up: errors of 4 and then -1 degrees leave a push or pull of 3.
        resultPushPull += GolfPhysicsUtils::SignedAngle(a, b);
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
