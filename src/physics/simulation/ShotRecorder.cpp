/*
 * Turns a running ball simulation into a compact replay and a summary of its results. hookSim()
 * subscribes to the simulation's events, and the handlers then add snapshots and fill
 * replay->results. A tick is kept only when the ball strays from the line that the last snapshot
 * predicts. The handlers look up `replay` when an event arrives, so they write to whatever record
 * the recorder holds then. Completion closes the record with the distances and with where the ball
 * lies on the course.
 */
#include "physics/simulation/ShotRecorder.h"

#include "engine/world/World.h"
#include "physics/ground/BoundaryManager.h"
#include "physics/simulation/BallSimulation.h"

namespace Game {

// To three decimals, halves away from zero.
static float rounded(float value) {
    // 0.0625 scales to 62.5, gains 0.5 and is cut to 63, giving 0.063. -0.0625 gives -0.063,
    // because the half takes the sign of the value.
    double scaled = double(value) * 1000;
    // NaN fails the comparison and comes back unchanged, as do infinities and values too large for
    // the integer cast below.
    if (!(std::abs(scaled) < 1e15)) return value;
    return float(double(std::int64_t(scaled + std::copysign(0.5, scaled))) / 1000);
}
static Vec3 rounded(const Vec3& v) { return {rounded(v.x), rounded(v.y), rounded(v.z)}; }

ShotRecorder::ShotRecorder(float fidelity, std::string matchId)
    : maximumError(fidelity),
      livesnap(std::make_shared<SnapshotData>()),
      replay(std::make_shared<ShotReplayDataModel>(std::move(matchId))) {}

Event<BallSimulation&, float>& ShotRecorder::onFirstBounce() { return World::current().part<FirstBounce>().event; }

void ShotRecorder::hookSim(BallSimulation& sim) {
    if (hooked == &sim) return;
    hooked = &sim;
    sim.onTick.subscribe(this, [this](BallSimulation& sim) { handleTick(sim); });
    sim.onCollision.subscribe(
        this, [this](BallSimulation& sim, const BallSimulationCollide& collide) { handleCollision(sim, collide); });
    sim.onFoliageCollision.subscribe(this, [this](BallSimulation& sim) { snapshot(sim, SnapshotType::Foliage); });
    sim.onSlideEnd.subscribe(this, [this](BallSimulation& sim) { replay->results.slideTime = sim.elapsed; });
    sim.onLipping.subscribe(this, [this](BallSimulation&) { replay->didLip = true; });
    sim.onComplete.subscribe(this, [this](BallSimulation& sim) { handleComplete(sim); });
    // The record may outlive recorder and simulation: it then stands still at the last moment seen.
    replay->liveshot = [recorder = Ref<ShotRecorder>(this), sim = Ref<BallSimulation>(sim), last = livesnap] {
        return recorder && sim ? recorder->getLiveSnapshot(*sim) : last;
    };
}

// Overwrites and returns the same object on each call, so a caller that needs to keep a moment has
// to copy it.
std::shared_ptr<SnapshotData> ShotRecorder::getLiveSnapshot(const BallSimulation& sim) {
    fillSnapshot(*livesnap, sim, SnapshotType::Live);
    return livesnap;
}

void ShotRecorder::fillSnapshot(SnapshotData& snapshot, const BallSimulation& sim, SnapshotType type) {
    snapshot.type = type;
    snapshot.time = rounded(sim.elapsed);
    snapshot.position = rounded(sim.curState.position);
    snapshot.velocity = rounded(sim.curState.velocity);
    snapshot.spin = rounded(sim.curState.spin);
}

void ShotRecorder::snapshot(const BallSimulation& sim, SnapshotType type, std::optional<std::string> material) {
    // A new object each time, since it goes into the replay; reusing livesnap would alter moments
    // already recorded.
    auto taken = std::make_shared<SnapshotData>();
    fillSnapshot(*taken, sim, type);
    taken->material = std::move(material);
    replay->snapshotAdd(std::move(taken));
}

void ShotRecorder::handleTick(const BallSimulation& sim) {
    const Vec3& position = sim.curState.position;
    float error = 0;
    if (!firstTick) {
        const SnapshotData& last = replay->lastSnapshot();
        // The distance between the ball and where the last snapshot, carried on in a straight
        // line, would put it now. Snapshots hold rounded values, so the rounding counts towards
        // the error too.
        error = glm::distance(last.position + last.velocity * (sim.elapsed - last.time), position);
        auto& results = replay->results;
        results.maxHeight = std::max(results.maxHeight, position.y - sim.startPos.y);
        results.rollSpeed = std::max(results.rollSpeed, glm::length(sim.curState.velroll));
    }
    // With a maximumError of 0.5 a rolling ball may be off by 0.1.
    float allowed = sim.curState.state == BallSimState::Rolling ? maximumError / 5 : maximumError;
    if (!firstTick && !(error > allowed)) return;
    firstTick = false;
    snapshot(sim, SnapshotType::Error);
}

void ShotRecorder::handleCollision(BallSimulation& sim, const BallSimulationCollide& collide) {
    // Carry is measured only while the replay holds no collision, so this has to come before the
    // snapshot of the present one.
    if (replay->collisions.empty()) {
        replay->results.carryTime = sim.elapsed;
        replay->results.carryDistance = glm::distance(sim.startPos, sim.curState.position);
        if (World::currentOrNone()) onFirstBounce()(sim, sim.elapsed);
    }
    snapshot(sim, SnapshotType::Collision, collide.material ? std::optional(collide.material->name) : std::nullopt);
}

void ShotRecorder::handleComplete(const BallSimulation& sim) {
    // A second completion would add another End snapshot and overwrite the results.
    if (std::exchange(isComplete, true)) return;
    snapshot(sim, SnapshotType::End);
    auto& results = replay->results;
    results.totalDistance = glm::distance(sim.startPos, sim.curState.position);
    results.totalTime = sim.elapsed;
    results.startPosition = sim.startPos;
    replay->sunk = sim.isSunk();
    // A holed ball counts as lying at the hole itself, and no boundary is looked up for it.
    if (replay->sunk) {
        results.distanceToHole = results.closestDistanceToHole = 0;
        results.isBallInCup = true;
        results.stopPosition = results.ClosestPositionToHole = sim.holePos;
        return;
    }
    results.stopPosition = sim.lastState.position;
    results.distanceToHole = glm::distance(results.stopPosition, sim.holePos);
    results.closestDistanceToHole = std::min(results.closestDistanceToHole, results.distanceToHole);
    World* world = World::currentOrNone();
    auto* borders = world ? world->part<CurrentHole>().boundaryManager.get() : nullptr;
    // Without boundaries the fields below keep their values, as they do for a shot already marked
    // out of bounds.
    if (!borders || results.isOutOfBound) return;
    results.isOutOfBound = borders->IsOutOfBound(results.stopPosition);
    if (results.isOutOfBound) return;
    results.isOutOfCurrentHole = borders->IsOutOfCurrentHole(results.stopPosition);
    results.inHazardIndex = borders->CheckPointInHazard(results.stopPosition);
    // No outline follows the shore to the inch, and nobody plays off the water.
    if (!results.isInHazard() && sim.isOnWater()) results.inHazardIndex = borders->NearestHazard(results.stopPosition);
    results.inNonPlayableGreenIndex = borders->CheckPointInNonplayableGreen(results.stopPosition);
}

}
