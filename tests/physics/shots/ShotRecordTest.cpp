/*
 * Fills shot records with made-up snapshots and asks them for positions, hits and their JSON text.
 * Because the made-up ball moves evenly along z, an expected position can be worked out from the
 * time alone. The later cases send a record through JSON and compare what arrives, then do the
 * same for the results of a shot, where some written members are derived from others.
 */
#include <gtest/gtest.h>

#include <thread>

#include "engine/describe/Json.h"
#include "physics/shots/ShotReplayDataModel.h"

using namespace Game;

namespace {

// Position z is ten times the time and the speed fits it, so time 1.5 between two snapshots must
// give z = 15.
std::shared_ptr<SnapshotData> snapshot(float time, SnapshotType type = SnapshotType::Error,
                                       const char* material = nullptr) {
    auto made = std::make_shared<SnapshotData>();
    made->time = time, made->type = type;
    if (material) made->material = material;
    made->position = {0, 0, time * 10}, made->velocity = {0, 0, 10};
    return made;
}

}

TEST(ShotRecord, AnswersEveryTimeFromTheSnapshotsAroundIt) {
    ShotReplayDataModel record;
    EXPECT_EQ(record.getSnapshotIndexAtTime(1), -1);
    EXPECT_THROW(record.getPositionAtTime(1), std::logic_error);
    record.snapshotAdd(snapshot(1));
    // A single snapshot answers for every time, before or after it.
    EXPECT_EQ(record.getPositionAtTime(7).z, 10);
    record.snapshotAdd(snapshot(2, SnapshotType::Collision, "Green"));
    // This shares its time with the collision before it and takes no place of its own: the End
    // added later is found at index 2.
    record.snapshotAdd(snapshot(2));
    record.liveshot = [] { return snapshot(4, SnapshotType::Live); };
    struct Row {
        float time, z;
    };
    // With the live snapshot at time 4 as the far end, time 3 gives 30 and time 9 is held at 40.
    // Time 0 is held at the first snapshot.
    for (auto& row : {Row{0, 10}, Row{1.5f, 15}, Row{3, 30}, Row{9, 40}})
        EXPECT_EQ(record.getPositionAtTime(row.time).z, row.z);
    record.snapshotAdd(snapshot(5, SnapshotType::End));
    EXPECT_EQ(record.settleTime, 5);
    EXPECT_EQ(record.getPositionAtTime(9).z, 50);
    EXPECT_EQ(record.getCollision(2, 3)->time, 2);
    // The range includes its start and leaves out its end, so the hit at time 2 is in 2 to 3 but
    // not in 0 to 2.
    EXPECT_EQ(record.getCollision(0, 2), nullptr);
    EXPECT_EQ(record.getLastEndOrCollisionSnapshot(), record.snapshots[2]);
}

TEST(ShotRecord, TravelsWithTheMomentsThatMatter) {
    ShotReplayDataModel record("match-7");
    for (int i = 0; i < 100; ++i) {  // hits at 40, 60 and 99
        auto type = i == 40 || i == 60 ? SnapshotType::Collision : i == 99 ? SnapshotType::End : SnapshotType::Error;
        record.snapshotAdd(snapshot(i * 0.1f, type, i == 40 ? "Green" : i == 60 ? "FlagPin" : nullptr));
    }
    record.snapshots[81]->velocity = {10, 0, 0};  // a sharp turn and back
    auto reduced = ShotReplayDataModel::reduceSnapshots(record.snapshots);
    auto isKept = [&](int i) {
        return std::find(reduced.begin(), reduced.end(), record.snapshots[i]) != reduced.end();
    };
    // On a plain stretch about every second snapshot stays, such as 38 but not 39. The hits, the
    // turn and the snapshots right after them stay as well.
    for (int i : {0, 2, 38, 40, 41, 59, 60, 81, 82, 99}) EXPECT_TRUE(isKept(i)) << i;
    for (int i : {1, 39, 62, 80}) EXPECT_FALSE(isKept(i)) << i;

    std::vector<std::string> written(4);
    std::vector<std::thread> writers;
    // The vector has its full size before the threads start, so each lambda's reference to its own
    // string stays valid. All four read the same record at once.
    for (auto& text : written) writers.emplace_back([&] { text = writeJson(record); });
    for (auto& writer : writers) writer.join();
    for (auto& text : written) EXPECT_EQ(text, written[0]);

    auto received = readJson<ShotReplayDataModel>(written[0]);
    EXPECT_EQ(received.snapshotCount(), int(reduced.size()));
    EXPECT_EQ(received.getCollisionCount(), 2);
    EXPECT_EQ(received.matchId, "match-7");
    EXPECT_EQ(writeJson(received), written[0]) << "sent again by a later run, it is known by its text";
    EXPECT_EQ(received.getPositionAtTime(5.05f).z, record.getPositionAtTime(5.05f).z);
    // A changed record shows: each moment is marked by the one before it.
    record.collisions[0]->position.x += 1;
    auto changed = readJson<ShotReplayDataModel>(writeJson(record));
    // The mark travels in the acceleration. Moving the first hit leaves its own mark alone and
    // alters that of the second.
    EXPECT_EQ(changed.collisions[0]->acceleration, received.collisions[0]->acceleration);
    EXPECT_NE(changed.collisions[1]->acceleration, received.collisions[1]->acceleration);
}

TEST(ShotResults, DerivedMembersAreWrittenButNotRead) {
    ShotResultsDataModel results;
    EXPECT_FALSE(results.isNonPlayable());
    // Index 0 is already a hazard; -1 stands for none.
    results.inHazardIndex = 0;
    results.bounces->push_back({Vec3(1), 12, std::nullopt});
    Json json = toJson(results);
    EXPECT_TRUE(json["isInHazard"].asBool() && json["isNonPlayable"].asBool());
    const Json& written = json;
    // A bare 0 could also be taken for a null pointer, hence the std::size_t.
    EXPECT_EQ(written["bounces"][std::size_t(0)].size(), 2u);  // no material, no member
    // The JSON still says isInHazard, but reading must follow the index.
    json["inHazardIndex"] = -1;
    auto read = fromJson<ShotResultsDataModel>(json);
    EXPECT_FALSE(read.isNonPlayable());
    EXPECT_EQ(read.bounces->size(), 1u);
    EXPECT_EQ(results.shallowCopy().bounces, results.bounces);
}
