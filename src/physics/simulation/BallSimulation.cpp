/*
 * Moves a ball from launch to rest in steps of fixed length. The constructor takes the launch from
 * the shot's setup and seeds the random numbers with it; advance then runs as many steps as the
 * configured speed allows. A step sweeps the ball along a straight line, puts it where the sweep
 * ends, and lets the handler of its state change speed and spin, repeatedly if a handler uses only
 * part of the step. A ball that stops is settled by a pass through the Stopped state, which also
 * decides whether it is in the hole.
 */
#include "physics/simulation/BallSimulation.h"

#include <stdexcept>

#include "core/math/MathUtil.h"
#include "debug/DebugServiceApi.h"
#include "engine/log/Log.h"
#include "engine/math/ContentHash.h"
#include "engine/text/PlainText.h"
#include "engine/world/World.h"
#include "physics/ground/GolfGameLayers.h"
#include "physics/ground/GolfPhysicsUtils.h"
#include "physics/shots/FlightComputer.h"
#include "physics/shots/GolfGameSettings.h"
#include "physics/simulation/ShotRecorder.h"
#include "physics/simulation/SimulationDrawing.h"

namespace Game {

namespace {

constexpr float holeProximity = 0.4f;    // feet
constexpr int stepsBetweenLooks = 8;     // at the clock: some 2 us, of which a look is a tenth
constexpr float longestShot = 30;        // seconds
constexpr float widestAssistedAim = 15;  // degrees beside the hole
// A ball lips within 3.4 inches of the hole, measured flat, on a surface whose normal has a y
// below 0.8: a tilt of more than about 37 degrees.
constexpr float lippingDistance = 0.28333333f, lippingSlope = 0.8f;

// The launch decides how leaves deflect the ball: the same shot meets them the same way everywhere.
std::uint64_t seedOf(const Vec3& position, const ShotImpulseSpin& launch) {
    // Nine numbers go in, in a fixed order. Another order would give another seed, and the same
    // shot would meet the leaves differently.
    ContentHash seed;
    for (auto& vector : {position, launch.impulse, launch.spin})
        for (int axis = 0; axis < 3; ++axis) seed.add(vector[axis]);
    return seed.value();
}

}

BallSimConfig BallSimConfig::createDefault() {
    BallSimConfig config;
    // Fifty steps to a simulated second, so a ball that never rests reaches the 30 seconds limit
    // after some 1500.
    config.step = 0.02f;
    config.speed = SimSpeed::FlatOut;
    config.gravity = World::current().part<PhysicsScene>().gravity;
    config.radius = 0.1f;
    return config;
}

BallSimulation::BallSimulation(std::string reason, const Vec3& pos, const BallSimConfig& config, const Vec3& hole,
                               std::shared_ptr<ShotSetupDataModel> setup, std::vector<Vec3> allPinPositions)
    : simReason(std::move(reason)),
      simConfig(config),
      shotSetupData(std::move(setup)),
      pinPositions(std::move(allPinPositions)),
      startPos(pos),
      holePos(hole),
      scene(World::current().part<PhysicsScene>()),
      normalizedGravityDir(normalized(config.gravity)),
      gravityMagnitude(glm::length(config.gravity)),
      surfaces(GolfGameSettings::currentTuning()) {
    if (config.virtualTerrain && !shotSetupData->courseOverride && config.type != BallSimType::Bounce)
        throw std::logic_error("To use virtual terrain, you must either be in bounce mode or have a terrain override");
    // Written with ! so that a step that is not a number is refused too. Step speed may pass,
    // since its loops end by a count, by stepTime or by the clock.
    if (!(config.step > 0) && config.speed != SimSpeed::Step)
        throw std::logic_error("a ball simulation without a step would never end");
    lastFrame = World::current().time.game;
    // Set before the launch is asked for, so that a launch which consults the shared computer
    // finds this simulation's step and gravity.
    FlightComputer::shared() = {config.step, config.gravity};
    shotImpulseAndSpin = shotSetupData->getImpulseAndSpin();
    startVel = shotImpulseAndSpin.impulse;
    startSpin = shotImpulseAndSpin.spin;
    random = Random(seedOf(pos, shotImpulseAndSpin));
    // Compared without height, so a steep launch towards the hole still counts as aimed at it.
    bool aimsAtHole = angleBetween(MathUtil::stripY(holePos - pos), MathUtil::stripY(shotSetupData->getImpulse())) <
                      widestAssistedAim;
    assistAim = config.assistAim && aimsAtHole && config.type != BallSimType::Bounce;
    curState = BallSimData(BallSimState::Launching, false, pos, startVel, startSpin);
    lastState = curState;
    initClosestParameters(pos);
    // Comes last, so that the recorder hooks on to a ball whose start is complete. The first
    // onTick follows only in the first advance.
    if (config.recordInternally) {
        internalRecorder = std::make_shared<ShotRecorder>(config.step, World::current().part<CurrentMatch>().id);
        internalRecorder->hookSim(*this);
    }
}

BallSimulation::~BallSimulation() { endLife(); }

void BallSimulation::initClosestParameters(const Vec3& from) {
    closestPositionToHole = from;
    closestDistanceToHole = glm::distance(from, holePos);
}

// Compares squares first to spare the root. The margin keeps rounding from refusing a nearer
// position: with 10 feet as the closest so far, squares up to 100.01 go on to the exact test. On a
// tie the earlier position stays.
void BallSimulation::updateClosestPositionToHole(const Vec3& pos) {
    Vec3 way = pos - holePos;
    float square = glm::dot(way, way);
    if (square > closestDistanceToHole * closestDistanceToHole * 1.0001f) return;
    float distance = std::sqrt(square);
    if (distance >= closestDistanceToHole) return;
    closestPositionToHole = pos;
    closestDistanceToHole = distance;
}

// Does not settle the ball: handleState does so when it next meets the Stopped state, in the rest
// of this step or in the next one. settleAt is the way to end at once.
void BallSimulation::stopSim(BallSimStop reason) {
    stopReason = reason;
    curState.state = BallSimState::Stopped;
}

void BallSimulation::complete() {
    onComplete(*this);
    onFinalized(*this);
}

bool BallSimulation::encounteredSimIssue() const {
    return stopReason == BallSimStop::FellThroughWorld || stopReason == BallSimStop::Over30Seconds;
}

bool BallSimulation::shouldStopBasedOnError() const {
    return (stopReason == BallSimStop::FellThroughWorld && simConfig.stopOnFallThroughWorld) ||
           (stopReason == BallSimStop::Over30Seconds && simConfig.stopOnTimeExceeded);
}

// Only stores the spin; replaceSpin puts it into curState.
void BallSimulation::setSpinOnRoll(const Vec3& spinrpm) { spinOnCollide = spinrpm * GolfPhysicsUtils::RPM_TO_OMEGA; }

bool BallSimulation::advance(double time) {
    const World& world = World::current();
    double start = world.clock().monotonic();
    if (!std::exchange(hasStarted, true)) onTick(*this);
    bool result = false;
    switch (speed()) {
        case SimSpeed::Step: result = advanceDebugSteps(time); break;
        // Ignores the time and returns what the last step said. FlatOut and RealTime leave the
        // result false.
        case SimSpeed::Blocking:
            while (!isSettled()) result = advanceStep(false);
            break;
        // The clock is read after each batch of 8 steps, so even a time of 0 runs one batch,
        // unless the ball settles first.
        case SimSpeed::FlatOut:
            do {
                for (int i = 0; i < stepsBetweenLooks && !isSettled(); ++i) advanceStep(false);
            } while (!isSettled() && world.clock().monotonic() - start < time);
            break;
        case SimSpeed::RealTime: advanceInRealTime(world.time.game); break;
    }
    curState.elapsed = elapsed;
    usedSeconds += world.clock().monotonic() - start;
    return result;
}

void BallSimulation::advanceInRealTime(double gameTime) {
    timeAccum += gameTime - lastFrame;
    lastFrame = gameTime;
    // Whole steps only; the rest waits for the next call. With a step of 0.02, 0.05 seconds give
    // two steps and leave 0.01.
    double steps = simConfig.step > 0 ? std::floor(timeAccum / simConfig.step) : 0;
    timeAccum -= steps * simConfig.step;
    // This step is not taken from timeAccum, so the ball runs ahead of the game's time by one step
    // for each call made before a millisecond has been used.
    if (usedSeconds < 0.001) ++steps;  // a head start, so that something can be seen at once
    for (; steps > 0 && !isSettled(); --steps) advanceStep(false);
}

bool BallSimulation::advanceDebugSteps(double time) {
    bool result = false;
    // An entry holds the ball as it was before its step, so going back to it undoes that step and
    // all later ones. With 10 entries and stepCount 3, entry 7 is restored and 7 entries remain.
    auto goBackTo = [this](std::size_t entry) {
        curState = ballSimData[entry];
        ballSimData.resize(entry);
    };
    if (reverse) {
        // The max keeps a negative count from turning into a huge unsigned number.
        std::size_t wanted = std::size_t(std::max(stepCount, 0));
        if (wanted >= 1) {
            if (wanted <= ballSimData.size()) goBackTo(ballSimData.size() - wanted);
        } else if (stepState) {
            // Looks from the newest entry back for one in another state, which is the last step
            // before the current state began. If there is none, nothing changes.
            for (std::size_t i = ballSimData.size(); i-- > 0;) {
                if (ballSimData[i].state == curState.state) continue;
                goBackTo(i);
                break;
            }
        }
    } else if (stepCount >= 1) {
        for (int i = 0; i < stepCount; ++i) advanceStep(false);
    } else if (stepTime > 0) {
        // A remainder costs a whole step: 0.05 seconds with a step of 0.02 run three. The
        // overshoot is dropped below, not carried over.
        for (; stepTime > 0 && !isSettled() && simConfig.step > 0; stepTime -= simConfig.step) advanceStep(false);
        stepTime = 0;
    } else if (stepState) {
        const World& world = World::current();
        double start = world.clock().monotonic();
        while (!isSettled() && !result && world.clock().monotonic() - start < time) result = advanceStep(true);
    }
    // Each request is served once; without this the next advance would repeat it.
    stepCount = 0;
    stepState = reverse = false;
    return result;
}

bool BallSimulation::advanceStep(bool stopOnState) {
    lastState.copy(curState);
    if (debugSim) {
        if (!drawing) drawing = std::make_unique<SimulationDrawing>();
        drawing->frameStart(elapsed);
        ballSimData.push_back(curState);
    }
    // Both limits are tested before the ball moves. They settle it at once and return before
    // onTick, so listeners get no tick for such a call.
    if (elapsed > longestShot) {
        settleAt(BallSimStop::Over30Seconds,
                 "Stopping the simulation [" + simReason + "] because it went over 30 seconds limit;");
        return true;
    }
    if (curState.position.y < VERTICAL_FALL_THROUGH_WORLD_THRESHOLD) {
        settleAt(BallSimStop::FellThroughWorld, "Stopping the simulation [" + simReason +
                                                    "] because the ball fell through the world: (" +
                                                    GolfGameSettings::getCurrentCourseHoleInfoString() + ")(" +
                                                    MathUtil::vectorToString(curState.position) + ")");
        return true;
    }

    const float step = simConfig.step;
    // Measured before the move and kept for every part of this step.
    float holeDist = MathUtil::getFlatPlaneDistance(curState.position, holePos);
    // The assistance runs before the new sweep, so the ground it looks at is that of the previous
    // contact.
    Vec3 end = curState.position + assistedVelocity(holeDist) * step;
    CollisionResult& coll = findCollisions(curState.position, end);
    coll.newPos = coll.restPos;
    curState.position = coll.restPos;
    updateClosestPositionToHole(curState.position);
    endsInCup.reset();

    // The ball has moved; now its state's rules change speed and spin, in parts of the step where a sliding ball needs
    // them.
    bool hasChanged = false;
    float used = 0, time = step;
    // Launching reports 0 seconds used, which leaves the whole step to the state that follows.
    // With stopOnState the loop breaks at a change, and elapsed then grows only by the part used.
    while (step > 0 && !isSettled()) {
        BallSimState before = curState.state;
        time = handleState(coll, end, holeDist, time);
        hasChanged = curState.state != before;
        used += time;
        if ((hasChanged && stopOnState) || !(used < step)) break;
    }
    elapsed += used;
    onTick(*this);
    return hasChanged;
}

// The pull lasts as long as the ball rolls on a green, and grows towards the hole. It moves the ball but is not kept as
// speed.
Vec3 BallSimulation::assistedVelocity(float holeDist) {
    const Vec3& velocity = curState.velocity;
    if (!assistAim || curState.state != BallSimState::Rolling) return velocity;
    auto* surface = collResult.final.surface;
    // Off the green, or without a surface, the help ends for good: nothing here turns it on again
    // if the ball rolls back.
    if (!surface || !surface->isGreen) {
        assistAim = false;
        return velocity;
    }
    // -1 means that the pull has not begun. The first distance is kept as the yardstick; a
    // yardstick of 0 leaves early, as it would divide by zero below.
    if (rollAssist < 0) rollAssist = holeDist;
    if (rollAssist == 0) return velocity;
    Vec3 toHole = normalized(MathUtil::stripY(holePos - curState.position));
    // Begun at 20 feet and now at 5, the weight is 1 - 5/20 = 0.75: the motion is three quarters
    // of the way to the same speed aimed at the hole. The clamp keeps it at 0 while the ball is
    // farther off than where the pull began.
    float weight = glm::clamp(1 - holeDist / rollAssist, 0.0f, 1.0f);
    return velocity + (toHole * glm::length(velocity) - velocity) * weight;
}

float BallSimulation::handleState(CollisionResult& coll, const Vec3& end, float holeDist, float lastTime) {
    // A reference, so that a change made by a state's handler shows in the checks after the
    // switch.
    auto& state = curState.state;
    if (coll.hitSomething) {
        if (state == BallSimState::Flying) state = BallSimState::Bouncing;
        // Water overrides whatever state the ball was in and leaves stopReason as it is.
        if (coll.final.surface && coll.final.surface->isWater) state = BallSimState::Stopped;
    } else if (state == BallSimState::Rolling || state == BallSimState::Bouncing) {
        state = BallSimState::Flying;
    }
    if (holeDist < lippingDistance && coll.hitSomething && state != BallSimState::Flying &&
        coll.final.normal.y < lippingSlope)
        onLipping(*this);

    float time = lastTime;
    switch (state) {
        case BallSimState::Launching: advanceLaunching(coll), time = 0; break;
        case BallSimState::Flying: time = advanceFlying(); break;
        case BallSimState::Bouncing: time = advanceBouncing(coll); break;
        case BallSimState::Rolling: time = advanceRolling(end, coll); break;
        case BallSimState::InTheCup: time = advanceInTheCup(coll); break;
        case BallSimState::Stopped:
            curState.isSettled = true;
            verifyFinalSinkState(holeDist);
            break;
    }
    // Cleared so that a ball whose settling waits for the next step does not move in it.
    if (state == BallSimState::Stopped) curState.velocity = curState.velroll = Vec3(0);
    if (drawing) {
        drawing->addLine("pos", coll.newPos, ballSimData.back().position);
        drawing->addLine("vel", coll.newPos, coll.newPos + curState.velocity * simConfig.step);
    }
    // Rolling is left out, as it touches the ground in step after step. A contact that stops the
    // ball, such as water, reports a speed of 0, because the velocity has just been cleared.
    if (coll.hitSomething && state != BallSimState::Rolling && onCollision.hasListeners())
        onCollision(*this,
                    {glm::length(curState.velocity), coll.final.material, coll.final.transform, coll.final.layer});
    if (curState.foliage) onFoliageCollision(*this);
    return time;
}

// Skips the Stopped pass of handleState, and with it the check for the hole.
void BallSimulation::settleAt(BallSimStop reason, const std::string& message) {
    stopSim(reason);
    curState.isSettled = true;
    logToServer(message);
}

// A ball already sunk is lowered by its radius, from its centre to its lowest point. Otherwise
// touching the cup is enough and the position stays; failing that, a ball above the cup's bottom
// counts as sunk and is put on it.
void BallSimulation::verifyFinalSinkState(float holeDist) {
    if (curState.isSunk) {
        curState.position -= up * getRadius();
        return;
    }
    curState.isSunk = isInHole(holeDist);
    Vec3 inside;
    if (curState.isSunk || !passesAdditionalSinkCheck(curState.position, inside)) return;
    curState.isSunk = true;
    curState.position = inside;
}

bool BallSimulation::isInHole(float holeDist) const {
    // The distance, at most 1.6 feet, is tested first and spares the scene query for balls that
    // stop elsewhere.
    return holeDist <= 4 * holeProximity && scene.overlapsSphere(curState.position, getRadius(), GolfGameLayers::cup());
}

// Only the first thing hit within 100 feet below counts, so ground or a lid over the cup makes
// this fail. positionInsideCup is written on any hit and means something only when the result is
// true.
bool BallSimulation::passesAdditionalSinkCheck(const Vec3& position, Vec3& positionInsideCup) const {
    ColliderHit hit;
    if (!scene.rayCast(position, -up, 100, GolfGameLayers::ballRayCast(), hit)) return false;
    positionInsideCup = hit.point;
    return GolfPhysicsUtils::getSafePhysicsMaterialName(hit.collider).find("CupBottom") != std::string_view::npos;
}

void BallSimulation::logToServer(const std::string& message) const {
    auto& player = shotSetupData->playerParameters;
    std::string text = message + "\tShotInfo:\tBall initial Position: " + GolfPhysicsUtils::vec3Str(startPos) +
                       "\tCurrent Position: " + GolfPhysicsUtils::vec3Str(curState.position) +
                       "\tAim Position: " + GolfPhysicsUtils::vec3Str(shotSetupData->aimPosition) +
                       "\tPower applied: " + numberText(player.power) + "\tPush pull: " + numberText(player.pushPull) +
                       "\tCurl: " + numberText(player.curl);
    logError(text);
    DebugServiceApi::logInfo(text);
}

}
