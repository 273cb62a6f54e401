/*
 * Records a shot as snapshots in order of time, answers questions about any moment of it, and
 * thins it out for writing. Recording fills the snapshot and collision lists with shared objects
 * and keeps their times in parallel lists, which the searches need in ascending order. Writing
 * works on copies: the collisions go first, which also computes the reduced list and its chain of
 * hashes, and the reduced list is then handed out as it stands. After reading, afterRead restores
 * the sharing and the times.
 */
#include "physics/shots/ShotReplayDataModel.h"

#include <algorithm>
#include <stdexcept>

#include "core/math/MathUtil.h"
#include "engine/math/Functions.h"
#include "engine/text/PlainText.h"

namespace Game {

// Where this very time stands in the list, or -1.
static int indexOfTime(const std::vector<float>& times, float time) {
    // The comparison is exact, so the time must be the very value that was recorded, not one
    // computed again. Among equal times the first is found.
    auto found = std::lower_bound(times.begin(), times.end(), time);
    return found != times.end() && *found == time ? int(found - times.begin()) : -1;
}

// setpvals hashes this text, so a change to its format, even a space, changes the marks in written
// records.
std::string SnapshotData::ToString() const {
    using MathUtil::vectorToString;
    return "st=" + std::string(enumText(type)) + " t=" + formatted("%.3f", double(time)) +
           " m=" + material.value_or("") + " p=" + vectorToString(position) + " v=" + vectorToString(velocity) +
           " s=" + vectorToString(spin) + " a=" + vectorToString(acceleration);
}

int SnapshotListHelper::getSnapshotIndexAtTime(const SnapshotList& snapshots, const std::vector<float>& times,
                                               float time) {
    if (snapshots.empty()) return -1;
    // The search finds the first snapshot later than the time, and the one before it is wanted.
    // With times 0, 0.5 and 1, a time of 0.7 gives 2 - 1 = 1. A time before the first is clamped
    // to 0, and one past the last gives the last.
    int after = int(std::upper_bound(times.begin(), times.end(), time) - times.begin());
    return std::clamp(after - 1, 0, int(snapshots.size()) - 1);
}

// s1 is the snapshot at or before the time and s2 the one after it. While a shot is still running,
// the live source stands in for the missing next one; once an End is recorded, s2 stays null and
// the ball rests. An empty list leaves both null.
void SnapshotListHelper::getSnapshotsAtTime(const SnapshotList& snapshots, const std::vector<float>& times, float time,
                                            std::shared_ptr<SnapshotData>& s1, std::shared_ptr<SnapshotData>& s2,
                                            const Live& liveshot) {
    s1 = s2 = nullptr;
    int index = getSnapshotIndexAtTime(snapshots, times, time);
    if (index < 0) return;
    s1 = snapshots[std::size_t(index)];
    if (index + 1 < int(snapshots.size()))
        s2 = snapshots[std::size_t(index) + 1];
    else if (liveshot && s1->type != SnapshotType::End)
        s2 = liveshot();
}

std::shared_ptr<SnapshotData> SnapshotListHelper::getNext(const SnapshotList& snapshots,
                                                          const std::vector<float>& times,
                                                          const SnapshotData& snapshot) {
    int index = indexOfTime(times, snapshot.time);
    return index >= 0 && index + 1 < int(snapshots.size()) ? snapshots[std::size_t(index) + 1] : nullptr;
}

std::shared_ptr<SnapshotData> SnapshotListHelper::getPrevious(const SnapshotList& snapshots,
                                                              const std::vector<float>& times,
                                                              const SnapshotData& snapshot) {
    int index = indexOfTime(times, snapshot.time);
    // Above 0 rules out both the first snapshot and a time that was not found, which is -1.
    return index > 0 ? snapshots[std::size_t(index) - 1] : nullptr;
}

// time1 is included and time2 is not, so that back-to-back intervals report a snapshot on their
// common border just once.
std::shared_ptr<SnapshotData> SnapshotListHelper::getFirstSnapshotBetween(const SnapshotList& snapshots, float time1,
                                                                          float time2) {
    auto found = std::find_if(snapshots.begin(), snapshots.end(),
                              [&](auto& snapshot) { return snapshot->time >= time1 && snapshot->time < time2; });
    return found == snapshots.end() ? nullptr : *found;
}

static constexpr float bigTurn = 15;  // degrees

// A hash over the characters in two lanes, even and odd places.
static std::uint32_t getzval(std::string_view text) {
    std::uint32_t even = 5381, odd = 52711;
    for (std::size_t i = 0; i < text.size(); i += 2) {
        // The cast keeps characters above 127 from being widened as negative numbers, which would
        // make the hash depend on whether char is signed. Overflow wraps, as unsigned arithmetic
        // does.
        even = (even << 5) + (even ^ std::uint8_t(text[i]));
        // Ends a text of odd length, whose last character has gone into the even lane: of "abc", a
        // and c go there and b into the other.
        if (i + 1 == text.size() || !text[i + 1]) break;
        odd = (odd << 5) + (odd ^ std::uint8_t(text[i + 1]));
    }
    return even + odd * 1566083941u;
}

// Each snapshot is marked with a hash of the one before it, so that a changed record shows.
static void setpvals(const SnapshotList& snapshots, std::string_view matchId) {
    const SnapshotData* previous = nullptr;
    for (auto& snapshot : snapshots) {
        // The first snapshot has none before it, so the match id starts the chain. The text of a
        // later one's predecessor already holds its replaced acceleration, and so each mark passes
        // on into the next.
        std::uint32_t value = previous ? getzval(previous->ToString()) : getzval(matchId);
        snapshot->pval = value;
        // Splits the 32 bits into 10, 11 and 11 and overwrites the recorded acceleration with
        // them, in thousandths. A value of 4198403 splits into 1, 2 and 3 and gives 0.001, 0.002
        // and 0.003. Pass copies if the recorded acceleration is still needed.
        snapshot->acceleration = Vec3(float(value >> 22), float(value >> 11 & 2047), float(value & 2047)) * 0.001f;
        previous = snapshot.get();
    }
}

// Add snapshots in order of time, since the lookups search snapshotTimes by halves. A collision
// goes into both lists as the same object, which writing relies on.
void ShotReplayDataModel::snapshotAdd(std::shared_ptr<SnapshotData> snapshot) {
    if (snapshot->type == SnapshotType::End) settleTime = snapshot->time;
    if (snapshot->type == SnapshotType::Collision) {
        collisions.push_back(snapshot);
        collisionTimes.push_back(snapshot->time);
    }
    snapshotTimes.push_back(snapshot->time);
    // The move comes last because it empties the pointer that the lines above still read.
    snapshots.push_back(std::move(snapshot));
}

// Needs at least one snapshot. It closes a record at its last snapshot, whether or not that one is
// of type End.
void ShotReplayDataModel::endAtLastSnapshot(const Vec3& holePosition) {
    constexpr float shortest = 0.01f;  // seconds: 0 would mean that it has no end
    const SnapshotData& last = lastSnapshot();
    settleTime = results.totalTime = std::max(last.time, shortest);
    results.startPosition = snapshots.front()->position;
    results.stopPosition = last.position;
    results.totalDistance = results.distanceTravelled();
    results.distanceToHole = glm::distance(last.position, holePosition);
}

std::shared_ptr<SnapshotData> ShotReplayDataModel::getCollision(float time1, float time2) const {
    return SnapshotListHelper::getFirstSnapshotBetween(collisions, time1, time2);
}

std::shared_ptr<SnapshotData> ShotReplayDataModel::getPrevious(const SnapshotData& snapshot) const {
    return SnapshotListHelper::getPrevious(snapshots, snapshotTimes, snapshot);
}

std::shared_ptr<SnapshotData> ShotReplayDataModel::getNext(const SnapshotData& snapshot) const {
    return SnapshotListHelper::getNext(snapshots, snapshotTimes, snapshot);
}

// Searches from the back and gives the latest snapshot that is neither a collision nor an end, or
// null when there is none.
std::shared_ptr<SnapshotData> ShotReplayDataModel::getLastEndOrCollisionSnapshot() const {
    auto found = std::find_if(snapshots.rbegin(), snapshots.rend(), [](auto& snapshot) {
        return snapshot->type != SnapshotType::Collision && snapshot->type != SnapshotType::End;
    });
    return found == snapshots.rend() ? nullptr : *found;
}

int ShotReplayDataModel::getSnapshotIndexAtTime(float time) const {
    return SnapshotListHelper::getSnapshotIndexAtTime(snapshots, snapshotTimes, time);
}

void ShotReplayDataModel::getSnapshotsAtTime(float time, std::shared_ptr<SnapshotData>& s1,
                                             std::shared_ptr<SnapshotData>& s2) const {
    SnapshotListHelper::getSnapshotsAtTime(snapshots, snapshotTimes, time, s1, s2, liveshot);
}

// The member pointer picks the vector to blend, so one routine serves position, velocity and the
// others. Between snapshots at 1.0 and 1.5 seconds, a time of 1.25 gives the value halfway.
Vec3 ShotReplayDataModel::valueAt(float time, Vec3 SnapshotData::*value) const {
    std::shared_ptr<SnapshotData> s1, s2;
    getSnapshotsAtTime(time, s1, s2);
    if (!s1)
        throw std::logic_error("Trying to get position at time " + std::to_string(time) +
                               " before any data was recorded");
    const Vec3& from = *s1.*value;
    // Two snapshots may share a time, which would divide by zero below.
    if (!s2 || s2->time == s1->time) return from;
    // A time before the first snapshot would give a negative part; clamping holds the first value
    // instead of extending the path backwards.
    float part = glm::clamp((time - s1->time) / (s2->time - s1->time), 0.0f, 1.0f);
    return from + (*s2.*value - from) * part;
}

float ShotReplayDataModel::getChangeInDirection(const SnapshotData* s1, const SnapshotData* s2) {
    return s1 && s2 ? angleBetween(s1->velocity, s2->velocity) : 0;
}

bool ShotReplayDataModel::isBigChangeInDirection(const SnapshotData* s1, const SnapshotData* s2) {
    // The first test is true when exactly one of the two is missing, which counts as a big change;
    // with both missing the angle is 0 and the answer is false.
    return !s1 != !s2 || getChangeInDirection(s1, s2) > bigTurn;
}

bool ShotReplayDataModel::isCollisionMaterialImportant(const std::optional<std::string>& material) {
    if (!material) return false;
    // Only the beginning is compared, so a longer material name that starts with one of these
    // words counts too. Case matters.
    for (auto kind : {"Cup", "Flag", "Trunk", "Foliage"})
        if (material->starts_with(kind)) return true;
    return false;
}

void ShotReplayDataModel::clearKeepFlagonSnapshots(const SnapshotList& snapshots) {
    for (auto& snapshot : snapshots) snapshot->clearKeepFlag();
}

// Marks snapshots in several passes and then gathers the marked ones in their old order. The flags
// live in the snapshots themselves, so a list shared with another thread must be copied first, as
// writtenCollisions does.
SnapshotList ShotReplayDataModel::reduceSnapshots(const SnapshotList& snapshots) {
    clearKeepFlagonSnapshots(snapshots);
    std::vector<std::size_t> anchors;
    for (std::size_t i = 0; i < snapshots.size(); ++i) {
        auto type = snapshots[i]->type;
        // The first snapshot, the collisions and the ends are the fixed points; the later passes
        // only add to them.
        if (i != 0 && type != SnapshotType::Collision && type != SnapshotType::End) continue;
        snapshots[i]->keep();
        anchors.push_back(i);
    }
    for (std::size_t i = 1; i < anchors.size(); ++i) {
        // Neighbouring anchors are at least 1 apart, so count is not 0 as long as the limit is
        // positive. If the limit were 10, a gap of 25 would give a step of 2.5 and keep the
        // offsets 0, 2, 5, 7 and so on up to 22. Snapshots after the last anchor get no samples
        // here.
        int gap = int(anchors[i] - anchors[i - 1]), count = std::min(gap, MAX_COLLISION_SAMPLES);
        float step = float(gap) / float(count);
        for (int k = 0; k < count; ++k) snapshots[anchors[i - 1] + std::size_t(float(k) * step)]->keep();
    }
    std::vector<std::pair<std::size_t, std::size_t>> approaches;
    // The list's size stands for "nothing kept yet". The material is tested before last moves on,
    // so the stretch starts at the kept snapshot before this one: with 44 kept and a cup hit at
    // 47, 44 to 46 are all kept.
    for (std::size_t i = 0, last = snapshots.size(); i < snapshots.size(); ++i) {
        if (last < snapshots.size() && isCollisionMaterialImportant(snapshots[i]->material))
            approaches.push_back({last, i});
        if (snapshots[i]->keepDuringReduction) last = i;
    }
    for (auto [from, to] : approaches)
        for (std::size_t i = from; i < to; ++i) snapshots[i]->keep();
    // Compares neighbours in the full list, not in the thinned one, and keeps the snapshot after
    // the turn.
    for (std::size_t i = 1; i < snapshots.size(); ++i)
        if (isBigChangeInDirection(snapshots[i - 1].get(), snapshots[i].get())) snapshots[i]->keep();
    SnapshotList reduced;
    std::copy_if(snapshots.begin(), snapshots.end(), std::back_inserter(reduced),
                 [](auto& snapshot) { return snapshot->keepDuringReduction; });
    return reduced;
}

// Works on copies: the snapshots themselves may be shared with other records that are being written on other threads.
SnapshotList ShotReplayDataModel::writtenCollisions() const {
    std::lock_guard lock(writing);
    // Keyed by the original, so a collision that stands in both lists gets a single copy and stays
    // shared between them.
    std::unordered_map<const SnapshotData*, std::shared_ptr<SnapshotData>> copies;
    auto copyOf = [&](const SnapshotList& list) {
        SnapshotList copied;
        for (auto& snapshot : list) {
            auto& copy = copies[snapshot.get()];
            if (!copy) copy = std::make_shared<SnapshotData>(*snapshot);
            copied.push_back(copy);
        }
        return copied;
    };
    // A record that was read holds only the reduced snapshots. Written again, it gives the same text, by which the
    // server knows it.
    const SnapshotList all = copyOf(snapshots);
    reducedSnapshots = reducedSnapshots.size() == all.size() ? all : reduceSnapshots(all);
    // The reduced list is marked first and the collisions second. As they share copies, the second
    // pass replaces the marks of the collisions in the reduced list; swapping the two would change
    // the written record.
    setpvals(reducedSnapshots, matchId);
    SnapshotList written = copyOf(collisions);
    setpvals(written, matchId);
    return written;
}

// Gives what the latest writtenCollisions left, so that one has to run first.
SnapshotList ShotReplayDataModel::writtenSnapshots() const {
    std::lock_guard lock(writing);
    return reducedSnapshots;
}

// Collisions stand in both lists, as they did when they were recorded.
void ShotReplayDataModel::afterRead() {
    // Walks both lists once, side by side, which needs the same order in both. A collision without
    // a partner in the reduced list holds up those after it, which then keep their separate
    // objects.
    auto collision = collisions.begin();
    for (auto& snapshot : reducedSnapshots)
        if (collision != collisions.end() && snapshot->type == SnapshotType::Collision &&
            snapshot->time == (*collision)->time)
            snapshot = *collision++;
    snapshots = reducedSnapshots;
    snapshotTimes.clear();
    for (auto& snapshot : snapshots) snapshotTimes.push_back(snapshot->time);
}

// The full snapshot list and its times are not named here; a record that is read gets them from
// the reduced list in afterRead.
void ShotReplayDataModel::describe(Fields<ShotReplayDataModel>& f) {
    f("settleTime", &ShotReplayDataModel::settleTime);
    f("results", &ShotReplayDataModel::results);
    // Before "reducedSnapshots": writing the collisions also works those out.
    f.property("collisions", &ShotReplayDataModel::writtenCollisions, &ShotReplayDataModel::readCollisions);
    f("matchId", &ShotReplayDataModel::matchId);
    f.property("reducedSnapshots", &ShotReplayDataModel::writtenSnapshots, &ShotReplayDataModel::readReduced);
    f("sunk", &ShotReplayDataModel::sunk);
    f("didLip", &ShotReplayDataModel::didLip);
}

}
