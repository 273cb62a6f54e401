/*
 * Lets pads boost the ball and rest afterwards, gives checkpoints an optional camera, and indexes
 * the checkpoints of each hole by id. For a pad, of() finds it from the touched collider,
 * doBoost() gives the force and onBoosted() starts the rest; canBoost is the state they share. The
 * hole manager enters itself in the world when created and builds its indexes when started.
 */
#include "physics/ball/MiniGolfCourse.h"

#include "engine/world/World.h"
#include "physics/ground/GolfPhysicsUtils.h"

namespace Game {

static const ComponentClass<MiniGolfBoost> miniGolfBoost("MiniGolfBoost");
static const ComponentClass<MiniGolfCheckpoint> miniGolfCheckpoint("MiniGolfCheckpoint");
static const ComponentClass<MiniGameHoleManager> miniGameHoleManager("MiniGameHoleManager");

MiniGolfBoost* MiniGolfBoost::of(const Collider& touched) {
    auto* part = dynamic_cast<Component*>(touched.owner.get());
    const bool isPad = part && GolfPhysicsUtils::getSafePhysicsMaterialName(&touched) == material;
    return isPad ? part->node().get<MiniGolfBoost>() : nullptr;
}

std::optional<Vec3> MiniGolfBoost::doBoost(const Vec3& ballDirection) const {
    if (!canBoost) return std::nullopt;
    // The result is as long as boostPower if the direction has length 1, so callers pass a
    // normalized one.
    return (boostType == BoostType::SpecificDirection ? node().forward() : ballDirection) * boostPower;
}

void MiniGolfBoost::onBoosted() {
    canBoost = false;
    // With a negative cooldown no routine starts, and the pad stays off until reset().
    if (cooldown >= 0) cooling = startRoutine(coolDown());
}

Routine MiniGolfBoost::coolDown() {
    co_await wait(seconds(cooldown));
    canBoost = true;
}

void MiniGolfBoost::reset() {
    // A wait left running would cut the next rest short. With a cooldown of 1, a pad used at 0,
    // reset at 0.4 and used again at 0.5 would be back at 1.0 instead of 1.5.
    stopRoutine(cooling);
    canBoost = true;
}

std::optional<MiniGolfCheckpoint::CameraSetting> MiniGolfCheckpoint::getCameraSetting() const {
    if (!stationaryCamera) return std::nullopt;
    return CameraSetting{*stationaryCamera, instantCut};
}

void MiniGameHoleManager::Hole::updateCheckpointsDictionary() {
    // Built anew from the list, so a repeated call leaves no stale entries. Empty references are
    // skipped.
    checkpointsMap.clear();
    for (auto& checkpoint : checkpoints)
        if (checkpoint) checkpointsMap.emplace(checkpoint->checkpointId, checkpoint);
}

void MiniGameHoleManager::created() { world().part<CurrentMiniGame>().holeManager = this; }

void MiniGameHoleManager::started() {
    for (auto& hole : holes) hole.updateCheckpointsDictionary();
}

void MiniGolfCheckpoint::describe(Fields<MiniGolfCheckpoint>& f) {
    f("checkpointId", &MiniGolfCheckpoint::checkpointId);
    f("nextCheckpointId", &MiniGolfCheckpoint::nextCheckpointId);
    f.optional("stationaryCamera", &MiniGolfCheckpoint::stationaryCamera);
    f("instantCut", &MiniGolfCheckpoint::instantCut);
}

void MiniGameHoleManager::describe(Fields<MiniGameHoleManager>& f) {
    f("holes", &MiniGameHoleManager::holes);
    f.optional("transparentShaderObject", &MiniGameHoleManager::transparentShaderObject);
    f.optional("transparentShaderTerrain", &MiniGameHoleManager::transparentShaderTerrain);
}

}
