/*
 * Checks that records survive restarts, failed saves, full disks, damaged files and the move from
 * an older layout. A ServerStore owns the database, and each ServerState is one owner's view of
 * it; changes last once save() succeeds, and restore() takes back what came after the last save.
 * Opening a store on the folder again stands for a restart, which is when damage is found and
 * repaired. Daily copies are made bit by bit in rest(), so tests that need one call it repeatedly.
 */
#include <gtest/gtest.h>
#include <sys/stat.h>

#include "RecordedDisk.h"
#include "engine/log/Log.h"
#include "engine/random/Random.h"
#include "engine/world/World.h"
#include "server/ServerStore.h"

using namespace Game;

namespace {

// The smallest record that can be stored. Its field name is also the key in the JSON that some
// tests write by hand.
struct Pocket {
    std::string content;
    static void describe(Fields<Pocket>& f) { f("content", &Pocket::content); }
};

struct ServerStateTest : testing::Test {
    World storage;
    Folder folder = storage.part<DataFolder>();
    const Instant today = std::chrono::sys_days(std::chrono::year(2026) / 5 / 1);

    // Opens and closes the store within the call, so each use is a whole run of the server.
    void give(const std::string& owner, const std::string& content) {
        ServerStore store(folder);
        ServerState state(store, owner);
        state.change<Pocket>().content = content;
        store.save();
    }
    std::string contentOf(const std::string& owner) {
        ServerStore store(folder);
        return ServerState(store, owner).get<Pocket>().content;
    }
    // One rest() does only a part of a copy; a hundred are plenty for the small databases here.
    void keepCopy(Instant day) {
        ServerStore store(folder);
        for (int i = 0; i < 100; ++i) store.rest(day);
    }
};

TEST_F(ServerStateTest, RecordsOfAnyNameAndSizeOutliveTheServer) {
    // The length is given so that the zero bytes stay in: nine characters and the literal's own
    // end make 10. With the slashes, the quote and a byte that is not UTF-8, the name would break
    // a careless path or query.
    const std::string odd = std::string("left/../\0", 10) + "\xff' %", large(100'000, 'x');
    {
        ServerStore store(folder);
        ServerState ada(store, "players/Ada"), all(store, "shared");
        EXPECT_TRUE(ada.isEmpty());
        ada.change<Pocket>().content = "a ball";
        ada.change<Pocket>(odd).content = "a glove";
        ada.change<Pocket>("right").content = "a tee";
        all.change<Pocket>().content = large;
        store.save();
    }
    ServerStore store(folder);
    ServerState ada(store, "players/Ada"), all(store, "shared");
    EXPECT_FALSE(ada.isEmpty());
    EXPECT_EQ(ada.get<Pocket>().content, "a ball");
    EXPECT_EQ(ada.get<Pocket>(odd).content, "a glove");
    // The record without a name is not listed, though it is there.
    EXPECT_EQ(ada.names<Pocket>(), (std::vector<std::string>{odd, "right"}));
    EXPECT_EQ(all.get<Pocket>().content, large);
    EXPECT_FALSE(ada.has<Pocket>("middle"));
    // The names come back without the prefix that was asked for.
    EXPECT_EQ(store.ownersBelow("players/"), std::vector<std::string>{"Ada"});
    ada.remove<Pocket>("right");
    store.save();
    EXPECT_EQ(ada.names<Pocket>(), std::vector<std::string>{odd});
    ada.remove<Pocket>(odd), ada.remove<Pocket>();
    store.save();
    // An owner exists only through records: with the last one removed, the owner is gone from the
    // list as well.
    EXPECT_TRUE(ada.isEmpty());
    EXPECT_TRUE(store.ownersBelow("players/").empty());
}

// Matches and rounds come and go by the thousand, and some pages look at all of them several times a second.
TEST_F(ServerStateTest, RemovedRecordsCostNothingAnyMore) {
    // Without a folder nothing reaches the disk, so the time measured below is not that of files.
    ServerStore store(std::nullopt);
    ServerState all(store, "shared");
    for (int i = 0; i < 50'000; ++i) {
        all.change<Pocket>(std::to_string(i)).content = "a ball";
        // Saves in the midst of the changes, so that removals are met both before and after their
        // record was saved.
        if (i % 100 == 99) store.save();
        if (i > 0) all.remove<Pocket>(std::to_string(i - 1));
    }
    store.save();
    // The quickest of 50 looks counts, since a busy machine can slow down some of them.
    auto quickest = Duration::max();
    for (int i = 0; i < 50; ++i) {
        const auto start = std::chrono::steady_clock::now();
        EXPECT_EQ(all.names<Pocket>().size(), 1u);
        quickest = std::min(quickest, std::chrono::duration_cast<Duration>(std::chrono::steady_clock::now() - start));
    }
    EXPECT_LT(quickest, 100us);  // a look at all that there ever was takes milliseconds
    EXPECT_TRUE(all.has<Pocket>("49999"));
    EXPECT_FALSE(all.has<Pocket>("49998"));
    // A removed name can be used again, and counts as a record like the others.
    all.change<Pocket>("49998").content = "again";
    store.save();
    EXPECT_EQ(all.names<Pocket>().size(), 2u);
}

TEST_F(ServerStateTest, WhatWasNotSavedGoesBack) {
    // The store in memory has to keep the same promise as the one on disk.
    for (bool isOnDisk : {false, true}) {
        ServerStore store(isOnDisk ? std::optional(folder) : std::nullopt);
        ServerState ada(store, "players/Ada");
        ada.change<Pocket>().content = "a ball";
        ada.change<Pocket>("left").content = "a glove";
        store.save();
        // The three kinds of change that restore() must undo: a new content here, then a removal,
        // then a new record.
        ada.change<Pocket>().content = "a coin";
        ada.remove<Pocket>("left");
        EXPECT_FALSE(ada.has<Pocket>("left"));
        // Reading a removed record gives an empty one, not what was last saved.
        EXPECT_EQ(ada.get<Pocket>("left").content, "");
        ada.change<Pocket>("right").content = "a coin";
        store.restore();
        EXPECT_EQ(ada.get<Pocket>().content, "a ball");
        EXPECT_EQ(ada.get<Pocket>("left").content, "a glove");
        EXPECT_EQ(ada.names<Pocket>(), std::vector<std::string>{"left"});
    }
}

TEST_F(ServerStateTest, OnAFullDiskAChangeFailsWholeAndALaterOneSucceeds) {
    // Declared before the store, so that the store opens its database through it and closes it
    // before the disk goes.
    RecordedDisk disk(folder.at(""));
    ServerStore store(folder);
    ServerState ada(store, "players/Ada"), bob(store, "players/Bob");
    // Moves a coin from Ada to Bob in one save. Half of it on disk would double the coin or lose
    // it.
    auto pay = [&] {
        ada.change<Pocket>().content = "nothing";
        bob.change<Pocket>().content = "a coin";
        store.save();
    };
    ada.change<Pocket>().content = "a coin";
    store.save();
    disk.isFull = true;
    EXPECT_THROW(pay(), FileError);
    store.restore();
    // Joined, the two contents show at once that Ada has her coin back and that Bob got none.
    EXPECT_EQ(ada.get<Pocket>().content + bob.get<Pocket>().content, "a coin");
    disk.isFull = false;
    pay();
    EXPECT_EQ(ada.get<Pocket>().content + bob.get<Pocket>().content, "nothinga coin");
}

// The older layout has a JSON file for each owner, with further records in files below a folder of
// that name. One file here is broken, and it must not keep the others from being read.
TEST_F(ServerStateTest, TheFilesOfAnEarlierServerAreTakenOver) {
    folder.write("players/Ada.json", R"({"Pocket": {"content": "a ball"}})");
    // The slash in the record's name is written as %2f, as it would otherwise be a folder; the
    // name has to come back as left/right.
    folder.write("players/Ada/Pocket/left%2fright.json", R"({"content": "a glove"})");
    folder.write("players/Bob.json", "{\"half a file");
    folder.write("players/Eve/Pocket.json", R"({"content": "a large thing"})");
    folder.write("players/Eve.json", "{}");
    folder.write("shared.json", R"({"Pocket": {"content": "nothing"}})");
    // A new version that waited to take its place. It counts only if the file of changes lists it,
    // so the first pass expects the old content and the second the new.
    folder.write("shared.json.new", R"({"Pocket": {"content": "a coin"}})");
    for (const char* changes : {"", R"({"written": ["shared.json"]})"}) {  // a power cut left the first
        SCOPED_TRACE(changes);
        folder.write("changes", changes);
        LogCapture log;
        EXPECT_EQ(contentOf("players/Ada"), "a ball");
        EXPECT_EQ(contentOf("players/Bob"), "");
        EXPECT_EQ(contentOf("players/Eve"), "a large thing");
        EXPECT_EQ(contentOf("shared"), *changes ? "a coin" : "nothing");
        EXPECT_TRUE(log.contains("players/Bob"));
        ServerStore store(folder);
        EXPECT_EQ(ServerState(store, "players/Ada").names<Pocket>(), std::vector<std::string>{"left/right"});
        EXPECT_FALSE(folder.exists("players"));
        // The old files were moved to before when they were taken over. Putting them back and
        // removing the database gives the second pass the same start.
        for (const char* place : {"players", "shared.json"}) folder.move("before/" + std::string(place), place);
        folder.remove("state.sqlite");
    }
}

// Each kind of damage has to end with the content of copy 000001, which is older than the last
// state but sound.
TEST_F(ServerStateTest, ADamagedDatabaseGivesWayToItsLatestSoundCopy) {
    give("players/Ada", "a ball");
    keepCopy(today);
    give("players/Ada", "two balls");
    give("players/Bob", std::string(50'000, 'x'));
    // The day has its copy already, so none is made, and the one there still says a ball and not
    // two balls.
    keepCopy(today);  // there is one
    const std::string whole = *folder.read("state.sqlite");
    std::string noise = whole, noisyStart = whole;
    engine::Random random;
    // Spares the first 5000 bytes, so the file still begins like a database and the damage lies
    // further in. The other variant spoils just that beginning.
    for (std::size_t i = 5000; i < noise.size(); ++i) noise[i] = char(random.next());
    for (std::size_t i = 0; i < 5000; ++i) noisyStart[i] = char(random.next());
    struct Damage {
        const char* name;
        std::optional<std::string> left;
    };
    const Damage damages[] = {{"missing", std::nullopt},
                              {"empty", ""},
                              {"cut short", whole.substr(0, whole.size() / 2)},
                              {"noise", noise},
                              {"noise from the start", noisyStart}};
    // Has the higher number and is tried for nothing: a copy must be sound, not merely the latest.
    folder.write("copies/000002 2026-05-02.sqlite", noise);  // made when the damage was done already
    for (auto& [name, left] : damages) {
        SCOPED_TRACE(name);
        LogCapture log;
        folder.remove("state.sqlite");
        if (left) folder.write("state.sqlite", *left);
        EXPECT_EQ(contentOf("players/Ada"), "a ball");
        EXPECT_TRUE(log.contains("000001 2026-05-01"));
        // The damaged file is put aside byte for byte. A missing or an empty one has nothing worth
        // keeping.
        if (left && !left->empty()) EXPECT_EQ(folder.read("state.damaged"), left);
    }
    // The state taken from the copy has to accept and keep changes like any other.
    give("players/Ada", "three balls");
    EXPECT_EQ(contentOf("players/Ada"), "three balls");
}

TEST_F(ServerStateTest, ACopyOfEachDayIsKeptForAWeek) {
    const auto day = std::chrono::days(1);
    // Gets number 000001 with a date far ahead. Were copies ordered by date, this one would stay
    // as the newest for years.
    keepCopy(today + 1000 * day);  // the clock was wrong
    for (int i = 0; i < 9; ++i) {
        give("players/Ada", std::to_string(i));
        keepCopy(today + i * day + 1h);
        // Later on the same day, and no further copy may come of it, or the numbers below would
        // run higher.
        keepCopy(today + i * day + 9h);
    }
    const auto files = folder.inside("copies").files();
    // Ten copies were made, 000001 for the wrong clock and 000002 to 000010 for the nine days. The
    // last seven are left, so the first of them is 000004 of the third day.
    ASSERT_EQ(files.size(), 7u);
    EXPECT_EQ(files.front(), "000004 2026-05-03.sqlite");
    EXPECT_EQ(files.back(), "000010 2026-05-09.sqlite");
    folder.remove("state.sqlite");
    LogCapture log;
    EXPECT_EQ(contentOf("players/Ada"), "8");
}

TEST_F(ServerStateTest, WhoeverTheUmaskAllowsCanGoOnWithTheState) {
    // The umask belongs to the whole process, so it is put back at the end for the tests that
    // follow.
    const mode_t before = ::umask(002);
    keepCopy(today);
    {
        ServerStore store(folder);
        // With a umask of 002, files should have 0664. The mask leaves out the right to execute,
        // so folders, which need it, pass the same check.
        for (const auto& file : std::filesystem::recursive_directory_iterator(folder.at("")))
            EXPECT_EQ(file.status().permissions() & std::filesystem::perms(0666), std::filesystem::perms(0664)) << file;
        // The log is there while the store is open, so the loop above has looked at it as well.
        EXPECT_TRUE(folder.exists("state.sqlite-wal"));
    }
    ::umask(before);
}

// The copy must show a single moment although records change between its parts. Ada and Bob pass
// one coin to and fro, and a copy mixed from two moments could hold it twice or not at all.
TEST_F(ServerStateTest, ACopyIsMadeInPartsWhilePlayersGoOn) {
    {
        ServerStore store(folder);
        ServerState ada(store, "players/Ada"), bob(store, "players/Bob");
        ada.change<Pocket>().content = "a coin";
        // Makes the database so large that one rest() cannot copy it.
        ada.change<Pocket>("bag").content = std::string(3'000'000, 'x');
        store.save();
        int parts = 0;
        // Goes on until there is one finished copy and no unfinished one; the limit inside stops a
        // copy that never ends.
        for (; folder.inside("copies").files().size() != 1 || folder.exists("copies/unfinished"); ++parts) {
            ASSERT_LT(parts, 1000);
            store.rest(today);
            std::string& bobs = bob.change<Pocket>().content;
            std::swap(bobs, ada.change<Pocket>().content);
            // A new record each time, so the database also grows while it is being copied.
            bob.change<Pocket>(std::to_string(parts)).content = std::string(9'000, 'y');
            store.save();
        }
        // Shows that the copy was really spread out; done in one go, it would prove nothing.
        EXPECT_GT(parts, 5);
    }
    folder.remove("state.sqlite");
    LogCapture log;
    EXPECT_EQ(contentOf("players/Ada") + contentOf("players/Bob"), "a coin");
}

TEST_F(ServerStateTest, AnUnreadableRecordIsPutAsideAloneAndYesterdaysTakesItsPlace) {
    {
        ServerStore store(folder);
        ServerState ada(store, "players/Ada");
        ada.change<Pocket>("left").content = "a ball";
        store.save();
        // The copy made here knows left as a ball and has no right, which decides what each of
        // them becomes later.
        for (int i = 0; i < 100; ++i) store.rest(today);
        ada.change<Pocket>("left").content = "two balls";
        ada.change<Pocket>("right").content = "a glove";
        ada.change<Pocket>().content = "a tee";
        store.save();
    }
    // Spoils the text of left and right only. The record without a name is stored as plain Pocket,
    // which the pattern does not match, so it has to stay as it is.
    Database(folder.at("state.sqlite")).run("UPDATE records SET text = '{\"half' WHERE record LIKE 'Pocket/%'");
    // The first start finds the damage and repairs it; the second must find it repaired and have
    // nothing to log.
    for (int start = 0; start < 2; ++start) {
        LogCapture log;
        ServerStore store(folder);
        ServerState ada(store, "players/Ada");
        EXPECT_EQ(ada.get<Pocket>().content, "a tee");
        EXPECT_EQ(ada.get<Pocket>("left").content, "a ball");
        // The copy has no such record, so it is gone, and only the log and the table of damaged
        // records tell of it.
        EXPECT_FALSE(ada.has<Pocket>("right"));
        EXPECT_EQ(log.contains("Pocket/right of players/Ada"), start == 0);
        // Takes back what the call changed, but must not undo the repair, or the next start would
        // log it again.
        store.restore();  // the call fails
    }
    // One row each for left and right; four would mean that the second start put them aside again.
    EXPECT_EQ(Database(folder.at("state.sqlite")).run("SELECT record FROM damaged").size(), 2u);
}

}
