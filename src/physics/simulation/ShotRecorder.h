#pragma once
#include "physics/shots/ShotReplayDataModel.h"

namespace Game {

class BallSimulation;
struct BallSimulationCollide;

// Records a simulation: a snapshot whenever the ball has left the straight line from the last one, and at each event.
class ShotRecorder : public Object {
public:
    // `fidelity`: feet that the ball may be off that line; a fifth of it while it rolls.
    explicit ShotRecorder(float fidelity, std::string matchId = {});

    float maximumError;
    bool firstTick = true;
    std::shared_ptr<SnapshotData> livesnap;       // the one reused for the running simulation
    std::shared_ptr<ShotReplayDataModel> replay;  // may be replaced by a received record, to play that back

    // Records until the simulation is completed. Doing it again changes nothing.
    void hookSim(BallSimulation& sim);
    bool records(const BallSimulation& sim) const { return hooked == &sim; }
    std::shared_ptr<SnapshotData> getLiveSnapshot(const BallSimulation& sim);

    // The first collision of any recorded shot of this game, and its time. A part of the world.
    struct FirstBounce {
        Event<BallSimulation&, float> event;
    };
    static Event<BallSimulation&, float>& onFirstBounce();

private:
    void snapshot(const BallSimulation& sim, SnapshotType type, std::optional<std::string> material = {});
    static void fillSnapshot(SnapshotData& snapshot, const BallSimulation& sim, SnapshotType type);
    void handleTick(const BallSimulation& sim);
    void handleCollision(BallSimulation& sim, const BallSimulationCollide& collide);
    void handleComplete(const BallSimulation& sim);

    Ref<BallSimulation> hooked;
    bool isComplete = false;
};

}
