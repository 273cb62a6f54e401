/*
 * Finds snapshots by time and turns them into text or record fields. Most look-ups work on two
 * parallel lists: a binary search in the times gives an index, which then picks from the
 * snapshots. Both lists therefore need the same length and order, with the times ascending.
 * getFirstSnapshotBetween instead walks the snapshots themselves and needs no list of times.
 */
#include "physics/shots/SnapshotData.h"

#include <algorithm>

#include "core/math/MathUtil.h"
#include "engine/text/PlainText.h"

namespace Game {

// Where this very time stands in the list, or -1.
static int indexOfTime(const std::vector<float>& times, float time) {
    // Only an exact match counts: in times 0, 1.5 and 3, the time 1.5 gives 1, but 2 stops at the
    // 3 and gives -1. Among equal times the first is found.
    auto found = std::lower_bound(times.begin(), times.end(), time);
    return found != times.end() && *found == time ? int(found - times.begin()) : -1;
}

std::string SnapshotData::ToString() const {
    using MathUtil::vectorToString;
    // A snapshot without material shows an empty text after "m=". A time of 0.5 appears as 0.500.
    return "st=" + std::string(enumText(type)) + " t=" + formatted("%.3f", double(time)) +
           " m=" + material.value_or("") + " p=" + vectorToString(position) + " v=" + vectorToString(velocity) +
           " s=" + vectorToString(spin) + " a=" + vectorToString(acceleration);
}

// pval and keepDuringReduction are not listed, so they do not travel as fields of their own.
void SnapshotData::describe(Fields<SnapshotData>& f) {
    f("st", &SnapshotData::type);
    f("t", &SnapshotData::time);
    f("m", &SnapshotData::material);
    f("p", &SnapshotData::position);
    f("v", &SnapshotData::velocity);
    f("s", &SnapshotData::spin);
    f("a", &SnapshotData::acceleration);
}

int SnapshotListHelper::getSnapshotIndexAtTime(const SnapshotList& snapshots, const std::vector<float>& times,
                                               float time) {
    // Needed before the clamp, whose upper bound would otherwise be -1, below its lower one.
    if (snapshots.empty()) return -1;
    // Finds the first later time; the snapshot before it is in force. With times 0, 1.5 and 3,
    // both 1.5 and 2 give index 1, 9 gives 2, and -0.5 gives -1, which the clamp raises to 0.
    int after = int(std::upper_bound(times.begin(), times.end(), time) - times.begin());
    return std::clamp(after - 1, 0, int(snapshots.size()) - 1);
}

void SnapshotListHelper::getSnapshotsAtTime(const SnapshotList& snapshots, const std::vector<float>& times, float time,
                                            std::shared_ptr<SnapshotData>& s1, std::shared_ptr<SnapshotData>& s2,
                                            const Live& liveshot) {
    // Clears what the caller passed in, so an empty list leaves both null.
    s1 = s2 = nullptr;
    int index = getSnapshotIndexAtTime(snapshots, times, time);
    if (index < 0) return;
    s1 = snapshots[std::size_t(index)];
    // The running simulation is asked only when the last stored snapshot is in force. After an
    // End, or without a simulation, s2 stays null.
    if (index + 1 < int(snapshots.size()))
        s2 = snapshots[std::size_t(index) + 1];
    else if (liveshot && s1->type != SnapshotType::End)
        s2 = liveshot();
}

std::shared_ptr<SnapshotData> SnapshotListHelper::getNext(const SnapshotList& snapshots,
                                                          const std::vector<float>& times,
                                                          const SnapshotData& snapshot) {
    // The snapshot is recognised by its time, not its address, so a copy works as well. A time
    // that is not in the list gives null, as does the last one.
    int index = indexOfTime(times, snapshot.time);
    return index >= 0 && index + 1 < int(snapshots.size()) ? snapshots[std::size_t(index) + 1] : nullptr;
}

std::shared_ptr<SnapshotData> SnapshotListHelper::getPrevious(const SnapshotList& snapshots,
                                                              const std::vector<float>& times,
                                                              const SnapshotData& snapshot) {
    int index = indexOfTime(times, snapshot.time);
    // Being above 0 rules out both the first snapshot and the -1 of an unknown time.
    return index > 0 ? snapshots[std::size_t(index) - 1] : nullptr;
}

std::shared_ptr<SnapshotData> SnapshotListHelper::getFirstSnapshotBetween(const SnapshotList& snapshots, float time1,
                                                                          float time2) {
    // The end is exclusive, so adjoining ranges never share a snapshot: one at 2 belongs to 2 to
    // 4, not to 0 to 2.
    auto found = std::find_if(snapshots.begin(), snapshots.end(),
                              [&](auto& snapshot) { return snapshot->time >= time1 && snapshot->time < time2; });
    return found == snapshots.end() ? nullptr : *found;
}

}
