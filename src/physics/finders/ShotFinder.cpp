/*
 * Holds what searches for a shot have in common: rating terrain, judging whether a simulation may
 * count, and running candidates. A derived search calls simulate(), which starts a simulation and
 * subscribes a handler; when the simulation ends, the handler charges its time and calls
 * onSimComplete(), where the search settles its promise or tries again. The handler holds a shared
 * pointer to the finder, so the finder must already be owned by one. Deadlines have to be built
 * from now(), since its clock differs between searches with and without a set-up.
 */
#include "physics/finders/ShotFinder.h"

#include "core/time/TimeUtil.h"
#include "engine/text/PlainText.h"
#include "engine/world/World.h"
#include "physics/ground/GolfGameLayers.h"
#include "physics/ground/GolfPhysicsUtils.h"
#include "physics/shots/ShotDefault.h"

namespace Game {

std::string ShotFinderSetup::ToString() const {
    std::string text = name() + "Setup:(shotContext=" + (shotContext ? shotContext->ToString() : "") +
                       ")(ball=" + (ball ? ball->ballId : "") +
                       ")(maxTimeAllowed=" + formatted("%.2f", toSeconds(maxTimeAllowed)) +
                       "s)(isAllowedToSink=" + (isAllowedToSink ? "True" : "False") + ")";
    if (ballLocationToUse) text += "(ballLocationToUse=" + std::string(enumText(*ballLocationToUse)) + ")";
    return text;
}

// Carry of the first putter in the bag that has an inventory item, turned from yards into feet; 50
// feet when there is no bag or no such putter.
float ShotFinder::puttingDistance(const GolferBase& golfer) {
    constexpr float withoutPutter = 50;
    if (!golfer.clubBag) return withoutPutter;
    for (const auto& club : golfer.clubBag->clubs)
        if (club->clubType == ClubType::Putter && club->inventoryClub)
            return golfer.getClubStat(ClubStatType::CarryDistance, club->config()) * GolfPhysicsUtils::YARDS_TO_FEET;
    return withoutPutter;
}

// puttingDistance() reads the member golfer, so golfer has to stay declared before
// maxPuttingDistanceFeet.
ShotFinder::ShotFinder(std::shared_ptr<ShotFinderSetup> setup)
    : ball(setup->golfer->ball),
      golfer(setup->golfer),
      setup(setup),
      maxPuttingDistanceFeet(puttingDistance(*golfer)) {}

// Leaves setup empty: now() then gives real time, numShotsLeft() gives 0 and a sunk ball is not a
// valid shot.
ShotFinder::ShotFinder(GolferBase& golfer, Ball& ball)
    : ball(&ball), golfer(&golfer), maxPuttingDistanceFeet(puttingDistance(golfer)) {}

int ShotFinder::numShotsLeft() const {
    return setup && setup->shotContext ? setup->shotContext->desiredStrokes - setup->shotContext->shotNumber : 0;
}

bool ShotFinder::isValidShot(const BallSimulation* simulation) const {
    if (!simulation || simulation->shouldStopBasedOnError()) return false;
    return (setup && setup->isAllowedToSink) || !simulation->isSunk();
}

// Scores run from 0 to 100. A terrain without a case throws, so a new TerrainType needs one here
// before a search may meet it.
int ShotFinder::getTerrainScore(TerrainType terrainType) {
    switch (terrainType) {
        case TerrainType::Tee:
        case TerrainType::TeeLynx:
        case TerrainType::Water:
        case TerrainType::Trunk:
        case TerrainType::FlagPin: return 0;
        case TerrainType::Foliage: return 30;
        case TerrainType::Sand:
        case TerrainType::Gravel:
        case TerrainType::Mulch:
        case TerrainType::Bunker: return 40;
        case TerrainType::Concrete: return 50;
        case TerrainType::RoughDeep: return 60;
        case TerrainType::RoughShallow: return 70;
        case TerrainType::Fringe: return 80;
        case TerrainType::Fairway:
        case TerrainType::FairwayLynx: return 90;
        case TerrainType::Green:
        case TerrainType::GreenLynx: return 99;
        case TerrainType::CupSide:
        case TerrainType::CupBottom: return 100;
        default: throw std::out_of_range("terrainType " + std::string(enumText(terrainType)) + " has no score");
    }
}

bool ShotFinder::isGoodTargetTerrain(TerrainType terrainType) {
    return terrainType == TerrainType::Fairway || terrainType == TerrainType::FairwayLynx ||
           terrainType == TerrainType::Green || terrainType == TerrainType::GreenLynx;
}
bool ShotFinder::isValidTargetTerrain(TerrainType terrainType) {
    return isGoodTargetTerrain(terrainType) || terrainType == TerrainType::Fringe ||
           terrainType == TerrainType::RoughShallow || terrainType == TerrainType::RoughDeep;
}
TerrainType ShotFinder::getTerrainAtTargetPosition(const Vec3& point) {
    return GolfPhysicsUtils::GetTerrainBelowPosition(point);
}

// One down to twenty pictures a second. Below that a search is cut short after three times its time.
static int sixtiethsOfATry() {
    constexpr float longest = 3;
    // A frame of 0.2 s gives 0.2 * 60 / 3 = 4 sixtieths; one of 1/60 s rounds to 0 and is raised
    // to 1, so that the count still advances.
    return std::max(1, int(std::round(World::current().time.realDelta * 60 / longest)));
}

std::shared_ptr<BallSimulation> ShotFinder::simulate(const ShotSetupDataModel& model, const Candidate& candidate) {
    BallSimConfig config = ball->setupBallSimConfig(model, SimType::SimRecord);
    config.stopOnTimeExceeded = failOnTimeExceeded;
    config.stopOnFallThroughWorld = failOnFallThroughWorld;
    config.recordInternally = true;
    // A candidate can add ignoreFlag but not clear it, while its ignoreOpenCup replaces whatever
    // the config had.
    config.ignoreFlag |= candidate.ignoreFlag;
    config.ignoreOpenCup = candidate.ignoreOpenCup;
    if (candidate.type) config.type = *candidate.type;

    // Works on a copy, since the caller's model serves later candidates too and must keep its own
    // shot, power and spin.
    auto shot = std::make_shared<ShotSetupDataModel>(model);
    shot->shot = std::make_shared<ShotDefault>(ball->position(), candidate.target);
    shot->playerParameters.power = candidate.power;
    if (candidate.forwardAngle) shot->spinnaBounceParameters.forwardAngle = *candidate.forwardAngle;

    auto simulation = SimulationManager::instance()->simulate(candidate.reason, config, shot, ball->position(),
                                                              candidate.holePosition);
    // Only this handler keeps the search alive. It gives up its hold before the search goes on: the simulation may be
    // kept as the best one, and the two would then keep each other for ever.
    simulation->onComplete.subscribe(
        this, [self = shared_from_this(), running = std::weak_ptr(simulation)](BallSimulation& done) mutable {
            auto finder = std::move(self);
            done.onComplete.unsubscribe(finder.get());
            // Charged before onSimComplete(), so that now() already includes this try when a
            // deadline is checked there.
            finder->simulated += sixtiethsOfATry();
            // Without ball or golfer no further simulation starts and the promise stays open.
            if (finder->ball && finder->golfer) finder->onSimComplete(running.lock());
        });
    return simulation;
}

// After 90 sixtieths this is 1.5 s past Instant(), whatever the real clock says.
Instant ShotFinder::now() const { return setup ? Instant() + seconds(simulated / 60.0) : TimeUtil::now(); }

std::string ShotFinder::stopReasonName(const BallSimulation& simulation) {
    return std::string(enumText(simulation.stopReason));
}

float ShotFinder::signedAngle(const Vec3& a, const Vec3& b) { return GolfPhysicsUtils::SignedAngle(a, b); }
Vec3 ShotFinder::turned(const Vec3& vector, float degrees) { return rotation(degrees, engine::up) * vector; }

Vec3 computePositionOnGround(const Vec3& position) {
    constexpr float above = 500;  // feet
    ColliderHit hit;
    const auto& scene = World::current().part<PhysicsScene>();
    // The ray starts high above, so a position that lies under the ground by less than that still
    // finds the surface.
    if (!scene.rayCast(position + engine::up * above, -engine::up, std::numeric_limits<float>::max(),
                       GolfGameLayers::aimable(), hit))
        return position;
    bool isCup = GolfPhysicsUtils::getSafePhysicsMaterialName(hit.collider).find("CupBottom") != std::string_view::npos;
    return isCup ? hit.point + engine::up * Cup::depth : hit.point;
}

}
