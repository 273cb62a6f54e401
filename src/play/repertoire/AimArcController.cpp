/*
 * Finds and draws the curved flight to the aimed point in two stages that run over several frames.
 * `findSpinArc` starts a search, `handleSpinArcFound` simulates its result with a recorder
 * attached, and `handleArcSimComplete` turns the recording into `line` and publishes the setup
 * found. `update` then lets the line grow on screen. `setup` must come first, as it supplies
 * golfer, positions and renderer.
 */
#include "play/repertoire/AimArcController.h"

#include "engine/blueprint/Blueprint.h"
#include "engine/physics/PhysicsScene.h"
#include "physics/finders/PowerFinders.h"
#include "physics/ground/GolfGameLayers.h"
#include "physics/simulation/SimulationManager.h"
#include "play/input/AimMarks.h"
#include "play/input/Golfer.h"

namespace Game {

static const ComponentClass<AimArcController> aimArcControllerClass("AimArcController");

namespace {

constexpr float arcFidelity = 0.2f;          // feet
constexpr std::size_t pointsInAFrame = 5;    // the line grows from the ball on
// `findCollisions` reads `line` up to this index, so `numLineSegments` must not fall below 89.
constexpr std::size_t lastTestedPoint = 89;  // beyond it the ball comes down to the ground

// All arcs share one publisher, which ends with the last of them.
struct ArcPublisher {
    std::weak_ptr<Published<AimArcUpdatedEvent>> current;
};

}

// The first arc makes the publisher and later ones share it. Without an event hub `updated` stays
// empty, and nothing is published.
void AimArcController::created() {
    if (!EventHub::instance()) return;
    auto& shared = world().part<ArcPublisher>().current;
    updated = shared.lock();
    if (!updated) shared = updated = std::make_shared<Published<AimArcUpdatedEvent>>();
}

void AimArcController::destroyed() {
    cancelSims(Work::All);
    if (shotArc) shotArc->node().destroy();
    updated = nullptr;
}

// Positions are copied, so call this again when the ball has moved. The renderer is made once and
// kept for later calls.
void AimArcController::setup(Golfer& newGolfer) {
    golfer = newGolfer;
    const Ball& ball = *newGolfer.ball;
    startingPos = ball.position();
    holePos = ball.holePosition;
    ballRadius = ball.getRadius();
    if (const TargetAimer* target = TargetAimer::current()) targetPos = target->Position();
    updateParams(*newGolfer.shotSetupData);
    if (!shotArc)
        shotArc = Blueprint::load(world(), "GolfAssets/Courses/Common/ShotlineHolder")
                      ->instantiate(nullptr)
                      .get<LineRenderer>();
}

void AimArcController::show(const Vec3& newTargetPos, bool recalculateShotArc) {
    isDrawing = true;
    updateTargetPos(newTargetPos, recalculateShotArc);
}

void AimArcController::updateTargetPos(const Vec3& newTargetPos, bool recalculateShotArc) {
    targetPos = newTargetPos;
    if (recalculateShotArc) findSpinArc();
}

void AimArcController::updateArc(float newLoftMod, float newDrawFade, const Vec3& position) {
    loftMod = newLoftMod, drawFade = newDrawFade;
    updateTargetPos(position, true);
}

void AimArcController::updateParams(const ShotSetupDataModel& shotSetup) {
    shotSetupDataCopy = std::make_shared<ShotSetupDataModel>(shotSetup);  // a simulation may still read the old one
    loftMod = shotSetup.playerParameters.loftMod, drawFade = shotSetup.playerParameters.drawFade;
}

void AimArcController::hide() {
    isDrawing = false;
    if (shotArc) shotArc->clear();
}

// Draw, fade and loft stay at zero until `updateArc` or `updateParams` sets them again.
void AimArcController::reset() {
    cancelSims(Work::All);
    loftMod = drawFade = 0;
}

// Unsubscribes before it cancels, so that no callback reaches this object for work that was given
// up. `Work::Simulation` spares the finder, whose result is still to be read.
void AimArcController::cancelSims(Work work) {
    auto* manager = SimulationManager::instance();
    if (arcSim) {
        arcSim->onComplete.unsubscribe(this);
        if (manager) manager->cancelSim(arcSim.get());
        arcSim = nullptr;
    }
    if (work == Work::All && spinArcFinder) {
        spinArcFinder->onComplete.unsubscribe(this);
        if (manager) manager->cancelIterable(spinArcFinder.get());
        spinArcFinder = nullptr;
    }
}

void AimArcController::findSpinArc() {
    if (!golfer || golfer->shotSetupData->IsPutting()) return;
    // An older search would otherwise finish later and draw an arc to a target that is no longer
    // aimed at.
    cancelSims(Work::All);
    constexpr float noCurl = 0;
    spinArcFinder = SimulationManager::instance()->findSpinArc(startingPos, targetPos, holePos, ballRadius, loftMod,
                                                               drawFade, noCurl);
    if (golfer->selectedClub) spinArcFinder->SetClub(*golfer->selectedClub->clubPhysicsParams);
    spinArcFinder->SetSwing(shotSetupDataCopy->shotParameters);
    if (auto tuning = GolfGameSettings::currentTuning())
        spinArcFinder->SetLie(TerrainParameters(tuning->getTerrainInfo(golfer->ball->currentTerrainUnderBall())));
    spinArcFinder->onComplete.subscribe(this, [this] { handleSpinArcFound(); });
}

void AimArcController::handleSpinArcFound() {
    // The finder must survive this: its result is read below and once more in
    // `handleArcSimComplete`.
    cancelSims(Work::Simulation);
    // Without success no simulation starts and nothing is published; `line` and `isObstructed`
    // keep their last values.
    if (spinArcFinder->Result() != SpinArcResult::Success) return;
    BallSimConfig config = BallSimConfig::createDefault();
    config.type = BallSimType::Bounce;
    config.virtualTerrain = true;
    config.virtualHeight = spinArcFinder->ResultPos().y;
    shotSetupDataCopy = std::make_shared<ShotSetupDataModel>();
    spinArcFinder->fillShotSetupData(*shotSetupDataCopy);
    arcSim = SimulationManager::instance()->simulate("ArcSim", config, shotSetupDataCopy, startingPos, holePos);
    recorder = std::make_shared<ShotRecorder>(arcFidelity);
    recorder->hookSim(*arcSim);
    arcSim->onComplete.subscribe(this, [this](BallSimulation&) { handleArcSimComplete(); });
}

// Renders before it publishes, so that listeners who ask for `linePositions` or `arcHasCollision`
// get the new arc. They receive a setup of their own, not the one the simulation was given.
void AimArcController::handleArcSimComplete() {
    render();
    auto found = std::make_shared<ShotSetupDataModel>();
    spinArcFinder->fillShotSetupData(*found);
    if (updated) updated->publish({.shotSetupData = found});
}

void AimArcController::render() {
    const ShotReplayDataModel& replay = *recorder->replay;
    if (replay.snapshotCount() == 0) return;
    const float end = replay.lastSnapshot().time;
    // The ball's place comes first, then 100 points at even times. For a flight of 4 seconds
    // `line[1]` is at 0, `line[2]` at 0.04 and `line[100]` at 3.96 seconds.
    line = {golfer->ball->position()};
    for (int i = 0; i < numLineSegments; ++i)
        line.push_back(replay.getPositionAtTime(end * float(i) / float(numLineSegments)));
    isObstructed = findCollisions();
    shotArc->colors = Gradient({{0, isObstructed ? CollisionArcColor : NormalArcColor}});
    // Makes `update` draw the new line from the ball on.
    drawnPoints = 0;
}

bool AimArcController::findCollisions() const {
    constexpr float leafRadius = 0.1f;  // feet
    const auto& scene = world().part<PhysicsScene>();
    ColliderHit hit;
    // Starts at 1, as `line[0]` is the ball itself and `line[1]` the start of the recording. The
    // last piece tested ends at `line[89]`, 88 hundredths of the flight time.
    for (std::size_t i = 1; i < lastTestedPoint; ++i) {
        const Vec3 way = line[i + 1] - line[i];
        const float length = glm::length(way);
        // Two points may coincide, and the length check then prevents a division by zero. Foliage
        // is tested only around the end of each piece, not along it.
        if (length > 0 && scene.rayCast(line[i], way / length, length, GolfGameLayers::ballRayCast(), hit)) return true;
        if (scene.overlapsSphere(line[i + 1], leafRadius, GolfGameLayers::foliage())) return true;
    }
    return false;
}

void AimArcController::update() {
    if (!isDrawing || !shotArc || drawnPoints >= line.size()) return;
    // With 101 points, 5 more in each frame, the line is complete in the 21st, where `std::min`
    // cuts 105 down to 101. After that the check above ends the work.
    drawnPoints = std::min(drawnPoints + pointsInAFrame, line.size());
    shotArc->setPoints({line.begin(), line.begin() + std::ptrdiff_t(drawnPoints)});
}

}
