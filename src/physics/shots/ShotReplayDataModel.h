#pragma once
#include <mutex>

#include "physics/shots/ShotResultsDataModel.h"
#include "physics/shots/SnapshotData.h"

namespace Game {

// The recorded flight of one shot: the ball at chosen moments, its collisions and what came of it. Plays the shot back,
// and travels to server, opponents and spectators with only the moments that matter.
class ShotReplayDataModel {
public:
    static constexpr int MAX_COLLISION_SAMPLES = 20;  // kept between two moments that must stay

    explicit ShotReplayDataModel(std::string matchId = {}) : matchId(std::move(matchId)) {}
    ShotReplayDataModel(const ShotReplayDataModel& other);
    ShotReplayDataModel& operator=(const ShotReplayDataModel& other);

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

    mutable std::mutex writing;  // records are written on several threads at once
};

}
