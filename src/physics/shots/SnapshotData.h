#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/describe/Fields.h"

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

    static void describe(Fields<SnapshotData>& f);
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

}
