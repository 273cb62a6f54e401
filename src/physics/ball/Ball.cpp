/*
 * Takes the visible ball through a shot by playing a recording, not by following the physics
 * directly. A setup is locked in, a simulation fills a recorder, and each fixed step moves the
 * node to where the recording has it. lockInShot comes before launchBallSim, which reads the type,
 * config and setup stored there, and launch then puts the ball in motion so that the playback
 * runs. Recorded collisions are handled as the playback time passes them and feed the results and
 * events. ballStopped closes the shot and keeps the resting place as the next start.
 */
#include "physics/ball/Ball.h"

#include "core/Log.h"
#include "physics/ball/BallLoomPhysics.h"
#include "physics/ground/GolfGameLayers.h"
#include "physics/ground/GolfPhysicsUtils.h"
#include "physics/simulation/SimulationManager.h"

namespace Game {

namespace {

const ComponentClass<Ball> ballClass("Ball");

constexpr float recordedError = 0.1f;            // feet between a played shot and its record
constexpr float miniGolfStep = 0.01f;            // seconds
constexpr float rollsFrom = 1, rollsBelow = 20;  // feet a second after a contact

}

// The node must already stand in its place, which becomes the start of the first shot. reset comes
// last because it moves the node to initPos.
void Ball::initialize() {
    sphereCollider = node().get<SphereCollider>();
    initPos = position();
    reset();
}

// Puts the ball back at initPos and drops the setup, so wasBallLaunched says false until another
// shot is locked. The simulation, the recorder and replayStart stay as they are.
void Ball::reset() {
    shotSetupData = nullptr;
    // A new object instead of a cleared one: whoever still holds the results of the last shot
    // keeps them unchanged.
    shotResultsData = std::make_shared<ShotResultsDataModel>();
    shotResultsData->startPosition = initPos;
    shotResultsData->distanceToHole = shotResultsData->closestDistanceToHole = glm::distance(initPos, holePosition);
    shotResultsData->isLoomSimulation = bool(ballLoomPhysics);
    if (meshRenderer) meshRenderer->setEnabled(true);
    node().setPosition(initPos);
    ballState = BallStates::BALLSTATE_IDLE;
    ballFlightPredicate = nullptr;
    flightPaused = isPlayingBack = false;
    enableShadow(true);
}

// The event goes out even when the terrain is the same as before.
void Ball::setCurrentTerrainUnderBall(TerrainType terrain) {
    terrainUnderBall = terrain;
    events().onTerrainChanged(terrain);
}

// reset has to come first, because it clears the setup and makes new results; run later, it would
// wipe the shot just locked.
void Ball::lockInShot(std::shared_ptr<ShotSetupDataModel> setup, SimType type) {
    reset();
    simType = type;
    shotSetupData = std::move(setup);
    ballSimConfig = setupBallSimConfig(*shotSetupData, type);
    events().onShotLocked(ballSimConfig, *shotSetupData, initPos);
}

BallSimConfig Ball::setupBallSimConfig(const ShotSetupDataModel& setup, SimType type) const {
    BallSimConfig config = BallSimConfig::createDefault();
    config.radius = getRadius();
    config.type = setup.IsPutting() ? BallSimType::Putt : BallSimType::Full;
    // SimRecord computes ahead as fast as it can, since the ball only follows the record;
    // otherwise the simulation keeps to real time.
    config.speed = type == SimType::SimRecord ? SimSpeed::FlatOut : SimSpeed::RealTime;
    // ballStopped clears AssistNext, so the help lasts for one shot.
    config.assistAim = AssistNext;
    config.ignoreFlag = setup.IsPutting();  // it is out of the cup before the ball is there
    return config;
}

// With type None nothing starts and no event goes out. Otherwise the recorder is hooked before
// onSimLaunched, so listeners find simulation and recorder in place.
void Ball::launchBallSim() {
    if (simType == SimType::None) return;
    auto* manager = SimulationManager::instance();
    if (ballLoomPhysics) {
        // Set before the simulation is made, because the config is handed to its constructor.
        ballSimConfig.step = miniGolfStep;
        ballSimulation =
            std::make_shared<BallLoomPhysicsSimulation>("Shot", initPos, ballSimConfig, holePosition, shotSetupData,
                                                        manager->getAllPinLocations(), *ballLoomPhysics);
        manager->addSimulation(ballSimulation);
    } else {
        ballSimulation = manager->simulate("Shot", ballSimConfig, shotSetupData, initPos, holePosition);
    }
    // Zero makes updateFromRecorder begin the playback again from the first collision and time 0.
    replayStart = 0;
    shotRecorder = std::make_shared<ShotRecorder>(recordedError, world().part<CurrentMatch>().id);
    shotRecorder->hookSim(*ballSimulation);
    ballSimulation->debugSim = debugSim;
    events().onSimLaunched(*this);
}

// Takes the simulation's own recorder instead of making one. If it has none, the playback finds
// nothing to show and the ball stays where it is. The simulation itself must not be null.
void Ball::applyBallSim(std::shared_ptr<BallSimulation> sim) {
    replayStart = 0;
    ballSimulation = std::move(sim);
    ballSimulation->debugSim = debugSim;
    shotRecorder = ballSimulation->internalRecorder;
    if (shotRecorder) shotRecorder->hookSim(*ballSimulation);
    events().onSimLaunched(*this);
}

void Ball::launch() {
    node().setActive(true);
    // Taken from where the ball stands now, so that a move after reset counts.
    shotResultsData->startPosition = position();
    // Without a setup the ball flies. Both states count as motion, which updateFromRecorder needs
    // before it plays anything.
    ballState =
        shotSetupData && shotSetupData->IsPutting() ? BallStates::BALLSTATE_ROLLING : BallStates::BALLSTATE_FLYING;
    events().onBallLaunch(*this);
    // The shadow may still be off from setBallOnTee or from a ball that was sunk.
    enableShadow(true);
}

bool Ball::launchFromReplayData(std::shared_ptr<ShotSetupDataModel> setup,
                                std::shared_ptr<ShotReplayDataModel> replayData) {
    if (!replayData || !replayData->snapshotCount()) {
        LOG_WARNING("A recorded shot has no flight");
        return false;
    }
    if (replayData->isWithoutEnd()) {
        replayData = std::make_shared<ShotReplayDataModel>(*replayData);  // the received record itself stays unchanged
        replayData->endAtLastSnapshot(holePosition);
    }
    // Done before lockInShot, whose reset puts the ball at initPos and starts the results there.
    placeBallAtPosition(replayData->getFirstSnapshot()->position);
    // Type None would keep fixedUpdate from playing the record, and SimRealTime could hold it to
    // the clock of an earlier simulation still in ballSimulation.
    lockInShot(std::move(setup), SimType::SimRecord);
    replayStart = 0;
    shotRecorder = std::make_shared<ShotRecorder>(recordedError);
    shotRecorder->replay = std::move(replayData);
    launch();
    return true;
}

// Goes straight to the last snapshot and ends the shot there. Collisions not yet played are passed
// over without events.
void Ball::forceBallToEndOfReplayData() {
    if (!shotRecorder || !shotRecorder->replay->snapshotCount()) return;
    node().setPosition(shotRecorder->replay->lastSnapshot().position);
    ballStopped(shotRecorder->replay->sunk);
}

void Ball::fixedUpdate() {
    if (simType != SimType::None) updateFromRecorder();
    // Fetched after the playback, because a listener called there may have locked the next shot
    // and so replaced the results.
    auto& results = *shotResultsData;
    // Height counts from the start, not from the ground below: from a start at 10, a peak at 85
    // gives 75.
    results.maxHeight = std::max(results.maxHeight, position().y - results.startPosition.y);
    if (shotRecorder) {
        auto& recorded = shotRecorder->replay->results;
        results.rollSpeed = recorded.rollSpeed, results.totalTime = recorded.totalTime,
        results.slideTime = recorded.slideTime;
    }
    // The straight line from the start to the present place, height included, not the length of
    // the path.
    results.totalDistance = glm::distance(results.startPosition, position());
}

void Ball::update() {
    if (isPlayingBack && isBallInMotion()) showBetweenSteps();
    events().onBallUpdated(*this);
}

// Frames and fixed steps do not keep time with each other. So the ball is shown where its record has it at the frame's
// own time; otherwise it would tremble.
void Ball::showBetweenSteps() {
    // The first frame starts the count at 0. Then each frame adds its time and each played step
    // takes one fixed step off: with steps of 0.02 and frames of 0.016, a count of 0.016 becomes
    // -0.004 at the next step and 0.012 in the frame after it.
    sinceStep = sinceStep ? *sinceStep + world().time.delta : 0;
    // The count can be below zero, so just after the start the sum could lie before the record
    // begins.
    float time = std::max(replayElapsed + *sinceStep * playbackSpeed, 0.0f);
    // ballSimulation may be left from an earlier shot while a received record plays, so its clock
    // counts only if this recorder records it.
    if (ballSimulation && shotRecorder->records(*ballSimulation) && !ballSimulation->isSettled())
        time = std::min(time, ballSimulation->elapsed);
    const ShotReplayDataModel& replay = *shotRecorder->replay;
    node().setPosition(replay.getPositionAtTime(time));
    if (ballTrail) ballTrail->updateFromReplay(replay, position(), time);
}

// Just a change sends the event, so the playback may call this in every step.
void Ball::setFlightPaused(bool isPaused) {
    if (flightPaused == isPaused) return;
    flightPaused = isPaused;
    events().onBallTogglePaused(*this, isPaused);
}

// True holds the playback for this step. Without a simulation there is nothing to wait for, and
// ballFlightPredicate is not asked either.
bool Ball::isWaitingForSimulation() {
    if (!ballSimulation) return false;
    if (ballFlightPredicate && !ballFlightPredicate()) {
        setFlightPaused(true);
        return true;
    }
    // A simulation run step by step is shown where it is itself, and the record is not played.
    if (ballSimulation->speed() == SimSpeed::Step) {
        node().setPosition(ballSimulation->position());
        return true;
    }
    // In real time the next moment must have been simulated before it is played. With 1.00 played,
    // a step of 0.02 and speed 1, a simulation at 1.01 makes the ball wait, and one at 1.02 lets
    // it go on. A settled one holds nothing back.
    float next = replayElapsed + world().time.fixedStep * playbackSpeed;
    return simType == SimType::SimRealTime && ballSimulation->elapsed < next && !ballSimulation->isSettled();
}

void Ball::updateFromRecorder() {
    // Clearing the flag here covers every early return below. If the last step played nothing, the
    // frames' count is stale and starts over.
    if (!std::exchange(isPlayingBack, false)) sinceStep.reset();
    if (!isBallInMotion()) {
        if (ballTrail) ballTrail->updateWhileStopped();
        return;
    }
    if (isZero(replayStart)) {
        replayStart = float(world().time.game);
        replayElapsed = lastReplayTime = 0;
        handledCollisions = 0;
    }
    if (isWaitingForSimulation()) return;
    if (!shotRecorder || !shotRecorder->replay->snapshotCount()) return;
    setFlightPaused(false);
    isPlayingBack = true;
    if (sinceStep) *sinceStep -= world().time.fixedStep;

    auto replay = shotRecorder->replay;  // listeners may start the next shot
    float step = world().time.fixedStep * playbackSpeed;
    replayElapsed += step;
    // What has not been simulated cannot be played, however fast the playback.
    if (ballSimulation && shotRecorder->records(*ballSimulation) && !ballSimulation->isSettled())
        replayElapsed = std::min(replayElapsed, ballSimulation->elapsed);
    node().setPosition(replay->getPositionAtTime(replayElapsed));
    // Spin is in radians a second and the factor turns radians into degrees: a spin of 10 over
    // 0.02 seconds is 0.2 radians, about 11.5 degrees.
    Vec3 turn = replay->getSpinAtTime(replayElapsed) * step * 57.29578f;
    node().setRotation(eulerRotation(turn) * node().rotation());
    // Comes before the check for the end, so that the last bounces are in the results when
    // onBallStopped goes out.
    handleCollisionsUntil(replayElapsed);
    lastReplayTime = replayElapsed;
    // A settleTime of about zero is taken as a record that has no end yet, so the ball keeps
    // moving.
    if (std::abs(replay->settleTime) > EPSILON && replayElapsed > replay->settleTime) ballStopped(replay->sunk);
    velocity = replay->getVelocityAtTime(replayElapsed);
    // While the ball moves, showBetweenSteps keeps the trail up to date. It no longer runs after
    // the stop, so the last stretch is added here.
    if (ballTrail && !isBallInMotion()) ballTrail->updateFromReplay(*replay, position(), replayElapsed);
}

// Each collision once and in order, however many fall into one step.
void Ball::handleCollisionsUntil(float time) {
    auto replay = shotRecorder->replay;
    while (handledCollisions < replay->getCollisionCount()) {
        auto collision = replay->getCollision(handledCollisions);
        // A collision exactly at this time waits for the next step.
        if (collision->time >= time) return;
        // Counted before it is handled, so that a listener coming back into the playback does not
        // get it twice.
        ++handledCollisions;
        handleCollide(collision->position, collision->material, glm::length(collision->velocity), collision->time);
        // A listener may have started another shot; the remaining collisions of this record no
        // longer concern the ball.
        if (!shotRecorder || shotRecorder->replay != replay) return;
    }
}

void Ball::handleCollide(const Vec3& ballPosition, const std::optional<std::string>& material, float magnitude,
                         float time) {
    // Held by a pointer of its own, because a listener may lock the next shot and replace
    // shotResultsData while `bounces` is still in use.
    auto results = shotResultsData;
    auto& bounces = *results->bounces;
    // Beyond the limit a bounce is neither stored nor announced, except in mini golf, but it still
    // counts for rolling and for what was hit.
    if (results->isLoomSimulation || int(bounces.size()) < ShotResultsDataModel::BouncesToRecord) {
        BounceData bounce{ballPosition, magnitude, material};
        bounces.push_back(bounce);
        // The first contact ends the carry.
        if (bounces.size() == 1) {
            results->carryTime = time;
            results->carryDistance = glm::distance(results->startPosition, ballPosition);
        }
        // A magnitude of 5 sends just onBallCollision, one of 6 sends both.
        if (magnitude > MIN_BOUNCE_COLLIDE_MAGNITUDE) events().onBallBounce(*this, bounce);
        events().onBallCollision(*this, bounce, magnitude);
    }
    handleCollideStay(ballPosition, magnitude);
    if (material) noteWhatWasHit(*material);
}

void Ball::handleCollideStay(const Vec3&, float magnitude) {
    // From 1 up to but not including 20. Harder and softer contacts leave the state as it is.
    if (magnitude >= rollsFrom && magnitude < rollsBelow) ballState = BallStates::BALLSTATE_ROLLING;
}

// Gives a collision straight from a simulation the same treatment as a recorded one. Without a
// material, nothing is noted about what was hit.
void Ball::simHandleCollision(BallSimulation& sim, const BallSimulationCollide& collide) {
    auto material = collide.material ? std::optional(collide.material->name) : std::nullopt;
    handleCollide(sim.position(), material, collide.magnitude, sim.elapsed);
}

// Looks for a word anywhere in the name, capitals included, so one name can set several marks.
// Marks are only set here; reset clears them by making new results.
void Ball::noteWhatWasHit(const std::string& material) {
    auto isOf = [&](const char* kind) { return material.find(kind) != std::string::npos; };
    auto& results = *shotResultsData;
    if (isOf("Water")) {
        results.isBallInWater = true;
        events().onBallHitWater(*this);
    }
    if (isOf("Concrete")) results.didBallHitCartPath = true;
    if (isOf("Foilage")) results.didBallHitBush = true;
    if (isOf("FlagPin")) results.didBallHitFlag = true;
    if (isOf("Trunk")) results.didBallHitTree = true;
    if (isOf("Bunker")) results.didBallLandInBunker = true;
}

void Ball::ballStopped(bool inTheCup, std::optional<TerrainType> forceTerrainType) {
    AssistNext = false;
    // Comes before the events below, so that their listeners read the final results.
    updateValuesWithShotRecorder(inTheCup);
    if (inTheCup) {
        ballState = BallStates::BALLSTATE_SUNK;
        enableShadow(false);
    } else {
        auto& scene = world().part<PhysicsScene>();
        scene.refresh();
        ColliderHit below;
        // A given terrain saves the ray. If the ray finds nothing, the last known terrain stays.
        if (forceTerrainType)
            setCurrentTerrainUnderBall(*forceTerrainType);
        else if (scene.rayCast(position(), -up, 100, GolfGameLayers::ballRayCast(), below))
            setCurrentTerrainUnderBall(GolfPhysicsUtils::GetTerrainType(below, TerrainType::Tee));
        ballState = BallStates::BALLSTATE_STOPPED;
    }
    // The ball vanishes in the water until launch makes the node active again.
    if (shotResultsData->isBallInWater) node().setActive(false);
    if (ballTrail) ballTrail->onBallStopped();
    initPos = position();
    ballFlightPredicate = nullptr;
    setFlightPaused(false);
    // Last, because a listener may lock the next shot at once, and anything done after it would
    // change that shot.
    events().onBallStopped(*this);
}

// The record decides whether the ball is in the cup; the argument counts only when there is no
// recorder.
void Ball::updateValuesWithShotRecorder(bool inTheCup) {
    auto& results = *shotResultsData;
    if (!shotRecorder) {
        results.isBallInCup = inTheCup;
        return;
    }
    auto& recorded = shotRecorder->replay->results;
    results.closestDistanceToHole = recorded.closestDistanceToHole;
    results.distanceToHole = recorded.distanceToHole;
    results.ClosestPositionToHole = recorded.ClosestPositionToHole;
    results.stopPosition = recorded.stopPosition;
    results.isBallInCup = recorded.isBallInCup;
    results.isOutOfBound = recorded.isOutOfBound;
    results.isOutOfCurrentHole = recorded.isOutOfCurrentHole;
    results.inHazardIndex = recorded.inHazardIndex;
    results.inNonPlayableGreenIndex = recorded.inNonPlayableGreenIndex;
    results.maxHeight = std::max(results.maxHeight, recorded.maxHeight);  // a fast playback may have jumped over it
}

// Uses the x scale alone, so the node has to be scaled evenly: a collider radius of 0.5 at scale
// 0.2 gives 0.1.
float Ball::getRadius() const { return sphereCollider ? sphereCollider->radius * node().localScale().x : 0.1f; }

// Height is left out: a way of (3, 30, 4) gives 5, however high the ball flies.
float Ball::distanceToHole() const {
    Vec3 way = position() - holePosition;
    return glm::length(Vec2(way.x, way.z));
}

std::optional<float> Ball::getDistanceFromGround(float timeErrorAllowed, float maxDistance) {
    return groundRaytracer ? groundRaytracer->getGroundDistanceWithinTime(timeErrorAllowed, maxDistance) : std::nullopt;
}

Vec3 Ball::getReplayVectorForAnimation() const {
    auto snapshot = shotRecorder ? shotRecorder->replay->getLastEndOrCollisionSnapshot() : nullptr;
    return snapshot ? normalized(snapshot->velocity) : Vec3(0);
}

// The present results were made before the course was known, so they are marked here; reset marks
// the later ones.
void Ball::setBallLoomPhysics(BallLoomPhysics& physics) {
    ballLoomPhysics = &physics;
    shotResultsData->isLoomSimulation = true;
    checkForOverlappingTerrain = true;
}

// A blueprint may leave out any of these, so code that uses one has to test it first.
void Ball::describe(Fields<Ball>& f) {
    f.optional("meshRenderer", &Ball::meshRenderer);
    f.optional("levelOfDetail", &Ball::levelOfDetail);
    f.optional("ballTrail", &Ball::ballTrail);
    f.optional("groundRaytracer", &Ball::groundRaytracer);
    f.optional("groundDecalHandler", &Ball::groundDecalHandler);
    f.optional("groundTrailHandler", &Ball::groundTrailHandler);
    f.optional("projectedShadow", &Ball::projectedShadow);
}

}
