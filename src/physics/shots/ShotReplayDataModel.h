#pragma once
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "engine/describe/Fields.h"
#include "physics/shots/ShotResultsDataModel.h"

namespace Game {

using namespace engine;

enum class SnapshotType {
    Error,      // the ball had left the line that the snapshot before predicts
    Collision,  // it hit something
    Foliage,    // it flies through leaves
    Live,       // the running simulation; never stored
    End,        // it rests
};

// The ball at one moment of its flight.
struct SnapshotData {
    SnapshotType type = SnapshotType::Error;
    float time = 0;                       // seconds since the launch
    std::optional<std::string> material;  // what was hit
    Vec3 position, velocity, spin;
    Vec3 acceleration;  // carries the integrity value in written records

    std::uint32_t pval = 0;  // the integrity value
    bool keepDuringReduction = false;

    void keep() { keepDuringReduction = true; }
    void clearKeepFlag() { keepDuringReduction = false; }
    std::string ToString() const;

    static void describe(auto& f) {
        f("st", &SnapshotData::type);
        f("t", &SnapshotData::time);
        f("m", &SnapshotData::material);
        f("p", &SnapshotData::position);
        f("v", &SnapshotData::velocity);
        f("s", &SnapshotData::spin);
        f("a", &SnapshotData::acceleration);
    }
};

using SnapshotList = std::vector<std::shared_ptr<SnapshotData>>;

// Look-ups in a list of snapshots and the list of their times.
struct SnapshotListHelper {
    using Live = std::function<std::shared_ptr<SnapshotData>()>;

    // The index of the snapshot in force at a time: the last before it, or the first; -1 without snapshots.
    static int getSnapshotIndexAtTime(const SnapshotList& snapshots, const std::vector<float>& snapshotTimes,
                                      float time);
    // The snapshot in force and the next one. After the last stored one comes the running simulation, unless it has
    // ended.
    static void getSnapshotsAtTime(const SnapshotList& snapshots, const std::vector<float>& snapshotTimes, float time,
                                   std::shared_ptr<SnapshotData>& s1, std::shared_ptr<SnapshotData>& s2,
                                   const Live& liveshot);
    static std::shared_ptr<SnapshotData> getNext(const SnapshotList& snapshots, const std::vector<float>& snapshotTimes,
                                                 const SnapshotData& snapshot);
    static std::shared_ptr<SnapshotData> getPrevious(const SnapshotList& snapshots,
                                                     const std::vector<float>& snapshotTimes,
                                                     const SnapshotData& snapshot);
    // The first in list order at or after time1 and before time2.
    static std::shared_ptr<SnapshotData> getFirstSnapshotBetween(const SnapshotList& snapshots, float time1,
                                                                 float time2);
};

// The recorded flight of one shot: the ball at chosen moments, its collisions and what came of it. Plays the shot back,
// and travels to server, opponents and spectators with only the moments that matter.
class ShotReplayDataModel {
public:
    static constexpr int MAX_COLLISION_SAMPLES = 20;  // kept between two moments that must stay

    explicit ShotReplayDataModel(std::string matchId = {}) : matchId(std::move(matchId)) {}

    float settleTime = 0;  // when it came to rest; 0 until then
    ShotResultsDataModel results;
    SnapshotList collisions;  // those of the snapshots that are collisions
    std::vector<float> collisionTimes;
    SnapshotList snapshots;  // in order of time
    std::vector<float> snapshotTimes;
    mutable SnapshotList reducedSnapshots;  // made when the record is written
    SnapshotListHelper::Live liveshot;      // the running simulation
    bool sunk = false, didLip = false;
    std::string matchId;  // of a head-to-head match

    bool didBallLipOut() const { return didLip && !sunk; }
    void snapshotAdd(std::shared_ptr<SnapshotData> snapshot);
    // Whether the end of the record was lost, with no running simulation that could still bring it.
    bool isWithoutEnd() const { return settleTime <= 0 && !liveshot; }
    void endAtLastSnapshot(const Vec3& holePosition);  // with the results that follow from it

    const SnapshotList& getSnapshots() const { return snapshots; }
    int snapshotCount() const { return int(snapshots.size()); }
    SnapshotData& operator[](int index) const { return *snapshots.at(std::size_t(index)); }
    SnapshotData& lastSnapshot() const { return *snapshots.at(snapshots.size() - 1); }
    std::shared_ptr<SnapshotData> getFirstSnapshot() const { return snapshots.empty() ? nullptr : snapshots.front(); }
    std::shared_ptr<SnapshotData> getLastSnapshot() const { return snapshots.empty() ? nullptr : snapshots.back(); }
    int getCollisionCount() const { return int(collisions.size()); }
    std::shared_ptr<SnapshotData> getFirstCollision() const {
        return collisions.empty() ? nullptr : collisions.front();
    }
    std::shared_ptr<SnapshotData> getLastCollision() const { return collisions.empty() ? nullptr : collisions.back(); }
    std::shared_ptr<SnapshotData> getCollision(int index) const { return collisions.at(std::size_t(index)); }
    // The first at or after time1 and before time2, or none.
    std::shared_ptr<SnapshotData> getCollision(float time1, float time2) const;
    std::shared_ptr<SnapshotData> getPrevious(const SnapshotData& snapshot) const;
    std::shared_ptr<SnapshotData> getNext(const SnapshotData& snapshot) const;
    // Despite its name: the last one that is neither a collision nor the end.
    std::shared_ptr<SnapshotData> getLastEndOrCollisionSnapshot() const;

    int getSnapshotIndexAtTime(float time) const;
    void getSnapshotsAtTime(float time, std::shared_ptr<SnapshotData>& s1, std::shared_ptr<SnapshotData>& s2) const;
    // On the line between the two snapshots around the time; throw std::logic_error without any.
    Vec3 getPositionAtTime(float time) const { return valueAt(time, &SnapshotData::position); }
    Vec3 getVelocityAtTime(float time) const { return valueAt(time, &SnapshotData::velocity); }
    Vec3 getSpinAtTime(float time) const { return valueAt(time, &SnapshotData::spin); }

    static float getChangeInDirection(const SnapshotData* s1, const SnapshotData* s2);  // degrees
    static bool isBigChangeInDirection(const SnapshotData* s1, const SnapshotData* s2);
    static bool isCollisionMaterialImportant(const std::optional<std::string>& material);
    // The moments that a faithful replay needs: collisions, turns, and the way to cups, flags and trees.
    static SnapshotList reduceSnapshots(const SnapshotList& snapshots);
    static void clearKeepFlagonSnapshots(const SnapshotList& snapshots);

    void afterRead();
    static void describe(Fields<ShotReplayDataModel>& f);

private:
    Vec3 valueAt(float time, Vec3 SnapshotData::*value) const;
    SnapshotList writtenCollisions() const;
    SnapshotList writtenSnapshots() const;
    void readCollisions(SnapshotList read) { collisions = std::move(read); }
    void readReduced(SnapshotList read) { reducedSnapshots = std::move(read); }

    // Records are written on several threads at once. A copy has a lock of its own.
    struct Lock : std::mutex {
        Lock() = default;
        Lock(const Lock&) : Lock() {}
        Lock& operator=(const Lock&) { return *this; }
    };
    mutable Lock writing;
};

}
