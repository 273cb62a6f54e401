// The searches that the simulation manager starts.
#include "physics/finders/DistanceShotFinders.h"
#include "physics/finders/PowerFinders.h"
#include "physics/finders/SinkShotFinder.h"
#include "physics/finders/StraightShotFinders.h"

namespace Game {

using FoundShot = SimulationManager::FoundShot;

// Nothing here keeps the finder after execute() returns; the handler on its running simulation
// does, which is why the finder has to be made by make_shared. The promise resolves with a
// simulation that holes the ball or rejects with a NoSinkShotFoundException.
FoundShot SimulationManager::findShotToSink(const ShotContext& shotContext, GolferBase& golfer, Ball& ball,
                                            Duration maxTimeAllowed) {
    return std::make_shared<SinkShotFinder>(
               std::make_shared<SinkShotFinderSetup>(shotContext, golfer, &ball, maxTimeAllowed))
        ->execute();
}
// Takes a model in place of a shot context. The finder copies the model and builds a set-up
// without context around golfer.ball, so numShotsLeft() is 0, yet time is still counted in
// simulated shots.
FoundShot SimulationManager::findShotToSink(const ShotSetupDataModel& model, GolferBase& golfer,
                                            Duration maxTimeAllowed) {
    return std::make_shared<SinkShotFinder>(model, golfer, maxTimeAllowed)->execute();
}
// Hands on its share in the model, not a copy of it. The ball is given explicitly instead of being
// taken from the golfer.
FoundShot SimulationManager::findShotPower(std::shared_ptr<ShotSetupDataModel> model, GolferBase& golfer, Ball& ball,
                                           const Vec3& target, Duration maxTimeAllowed) {
    return std::make_shared<ShotPowerFinder>(std::move(model), golfer, ball, target, maxTimeAllowed)->execute();
}
FoundShot SimulationManager::findTargetShot(std::shared_ptr<ShotSetupDataModel> model, GolferBase& golfer, Ball& ball,
                                            Duration maxTimeAllowed, bool allowedToSink) {
    return std::make_shared<ShotAimPositionFinder>(std::move(model), golfer, ball, maxTimeAllowed, allowedToSink)
        ->execute();
}

// Builds the set-up and hands it to the finder as its sole argument. Callers name Finder and
// Setup; Settings are deduced and follow the four common arguments in the given order, so they
// must match the constructor of Setup.
template <class Finder, class Setup, class... Settings>
static FoundShot searchCluster(const ShotContext& shotContext, GolferBase& golfer, Duration maxTimeAllowed,
                               Settings... settings) {
    return std::make_shared<Finder>(
               std::make_shared<Setup>(shotContext, golfer, golfer.ball, maxTimeAllowed, settings...))
        ->execute();
}

FoundShot SimulationManager::findDistanceShot(const ShotContext& shotContext, GolferBase& golfer,
                                              Duration maxTimeAllowed, float maxDistance) {
    return searchCluster<DistanceShotFinder, DistanceShotFinderSetup>(shotContext, golfer, maxTimeAllowed, maxDistance);
}
FoundShot SimulationManager::findMediumDistanceShot(const ShotContext& shotContext, GolferBase& golfer,
                                                    Duration maxTimeAllowed, float maxDistance) {
    return searchCluster<MediumDistanceShotFinder, MediumDistanceShotFinderSetup>(shotContext, golfer, maxTimeAllowed,
                                                                                  maxDistance);
}
// Both distances are floats, so the compiler would accept them swapped: the minimum comes first.
FoundShot SimulationManager::findDonutShot(const ShotContext& shotContext, GolferBase& golfer, Duration maxTimeAllowed,
                                           float minDistance, float maxDistance) {
    return searchCluster<DonutShotFinder, DonutShotFinderSetup>(shotContext, golfer, maxTimeAllowed, minDistance,
                                                                maxDistance);
}
// The location goes last among the settings: this search passes the ball's resting position,
// findFullPowerShotWithSpin() the first bounce.
FoundShot SimulationManager::findFullPowerShot(const ShotContext& shotContext, GolferBase& golfer,
                                               Duration maxTimeAllowed, float maxDistance) {
    return searchCluster<FullPowerShotFinder, FullPowerShotFinderSetup>(
        shotContext, golfer, maxTimeAllowed, maxDistance, ShotFinderLocation::BALL_RESTING_POSITION);
}
FoundShot SimulationManager::findFullPowerShotWithSpin(const ShotContext& shotContext, GolferBase& golfer,
                                                       Duration maxTimeAllowed, float maxDistance) {
    return searchCluster<FullPowerShotFinderWithSpin, FullPowerShotFinderWithSpinSetup>(
        shotContext, golfer, maxTimeAllowed, maxDistance, ShotFinderLocation::FIRST_BOUNCE_POSITION);
}

// For finders that advance by iterate() and have no promise. The caller gets the same object that
// is registered and can read the outcome from it once it is complete.
template <class Finder, class... Inputs>
static std::shared_ptr<Finder> beginStepping(SimulationManager& manager, const Inputs&... inputs) {
    auto finder = std::make_shared<Finder>(inputs...);
    manager.addIterable(finder);
    return finder;
}

std::shared_ptr<ArcFinder> SimulationManager::findArc(const ShotSetupDataModel* model, float radius, const Vec3& source,
                                                      const Vec3& target, const Vec3& holePos) {
    constexpr float nearEnough = 0.5f;  // feet
    return beginStepping<ArcFinder>(*this, model, radius, source, target, holePos, nearEnough);
}
// Here radius comes after the three points, while findArc() and findPutt() take it before them.
std::shared_ptr<SpinArcFinder> SimulationManager::findSpinArc(const Vec3& source, const Vec3& target,
                                                              const Vec3& holePos, float radius, float loft,
                                                              float drawfade, float curl) {
    constexpr float nearEnough = 0.5f;
    return beginStepping<SpinArcFinder>(*this, source, target, holePos, radius, loft, drawfade, curl, nearEnough);
}
// A putt aimed 20 feet away succeeds when it ends between 19.75 and 20.25 feet along the line and
// is not in the cup. SetClub() belongs before the first iterate(), as the full-power roll decides
// whether the search goes on.
std::shared_ptr<PuttFinder> SimulationManager::findPutt(float radius, const Vec3& source, const Vec3& target,
                                                        const Vec3& holePos) {
    constexpr float nearEnough = 0.25f;
    return beginStepping<PuttFinder>(*this, radius, source, target, holePos, nearEnough);
}

}
