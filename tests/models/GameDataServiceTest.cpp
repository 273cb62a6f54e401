/*
 * Tests how the global game data is fetched, stored and read again at the next start. The fixture
 * plays the server: it notes each hash it is asked with, then fails, answers that nothing changed,
 * or sends a whole document. Tests set the version or the failure, load, and often restart the
 * service on the same folder; the list of hashes then tells where the data came from. The last
 * test works on the files alone, with competing threads and killed processes.
 */
#include "models/GameDataService.h"

#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <thread>

#include "core/CoreFixture.h"
#include "core/tasks/ZipUtils.h"
#include "engine/describe/Fields.h"
#include "engine/log/Log.h"

using namespace Game;

namespace {

// Holds keys meant to be unknown to the records and a number written as 2.50, so that a file
// rebuilt from the records would differ from what was sent.
std::string documentOf(const std::string& version) {
    return R"({"shaHash":")" + version +
           R"(","settings":{"pinsEarnedRequired":"10"},"inventedLater":{"a":[1,2.50]},"mysteryBagConfig":{"ruby":{}}})";
}

// The server's side: a document of some version, and what it was asked.
struct GameDataServiceTest : CoreFixture {
    GameDataServiceTest() {
        manager<Game::EventHub>();
        start();
    }
    void start() {
        // The version and the failure are read at each call, so a test can change them after the
        // service has started.
        service = std::make_unique<GameDataService>([this](std::optional<std::string> hash) {
            asked.push_back(hash.value_or("none"));
            if (isDown) return Promise<SentGameData>::rejected(Game::RequestFailure("no server"));
            // An empty answer means that the stored data is still current. A request without a
            // hash never equals the version and so gets the whole document.
            if (hash == version) return Promise<SentGameData>::resolved(SentGameData());
            return Promise<SentGameData>::resolved(SentGameData::read(documentOf(version)));
        });
    }
    void restart() {
        // The old service goes first, so two never work on the folder at once. The list of hashes
        // is kept and covers all starts of a test.
        service.reset();
        start();
    }
    // Gives null if the request failed, so tests can check the result like a pointer.
    GameData load(bool forceRefresh = false) {
        auto promise = service->getGlobalGameData(forceRefresh);
        settle(promise);
        run(0.1);  // saves
        return promise.isResolved() ? promise.value() : nullptr;
    }
    Folder& folder = world.part<DataFolder>();
    std::unique_ptr<GameDataService> service;
    std::vector<std::string> asked;
    std::string version = "v1";
    bool isDown = false;
};

}

TEST_F(GameDataServiceTest, TheSecondStartReadsTheFile) {
    ASSERT_TRUE(load());
    EXPECT_TRUE(folder.exists(GameDataFiles::dataFile));
    restart();
    GameData stored = load();
    ASSERT_TRUE(stored);
    EXPECT_EQ(stored->pinsEarnedRequired(), 10);
    // The second request names v1 and gets an empty answer, so the data checked above can only
    // have come from the file.
    EXPECT_EQ(asked, (std::vector<std::string>{"none", "v1"}));
    load();
    EXPECT_EQ(asked.size(), 2u);  // in memory by now
}

// The version is the same after an update of the game, which knows more of the document.
TEST_F(GameDataServiceTest, WhatThisBuildDoesNotKnowIsStoredToo) {
    load();
    EXPECT_EQ(ZipUtils::unzipBytesToString(folder.read(GameDataFiles::dataFile).value()), documentOf("v1"));
}

TEST_F(GameDataServiceTest, ADamagedFileIsFetchedAnew) {
    load();
    folder.write(GameDataFiles::dataFile, "damaged");
    restart();
    EXPECT_TRUE(load());
    // The hash file still says v1, so the server first answers that nothing changed. Only then
    // does the data prove unreadable, and a request without a hash fetches it again.
    EXPECT_EQ(asked, (std::vector<std::string>{"none", "v1", "none"}));
    EXPECT_EQ(reported.size(), 1u);
    // The hash is right and the data was stored again by the last load, but a hash saved under
    // another client version is not used.
    folder.write(GameDataFiles::hashFile, R"({"shaHash":"v1","clientVersion":"4.06.00"})");
    restart();
    load();
    EXPECT_EQ(asked.back(), "none");
}

TEST_F(GameDataServiceTest, AServerThatIsDownIsNoCrashReport) {
    LogCapture log;
    isDown = true;
    EXPECT_FALSE(load());
    EXPECT_TRUE(reported.empty());
    EXPECT_TRUE(log.contains("no server"));
}

// However two saves and a killed process fall together, a hash never stands beside another version's data.
TEST_F(GameDataServiceTest, TheHashAlwaysFitsTheData) {
    GameDataFiles files(folder);
    auto saveOften = [&files](std::string version, int times) {
        auto sent = SentGameData::read(documentOf(version));
        for (int i = 0; i < times; ++i) files.save(sent);
    };
    auto expectFit = [&files] {
        // No hash at all is allowed, as it only leads to a new fetch. A hash beside other data
        // would make the server confirm the wrong document.
        if (auto hash = files.loadHash()) EXPECT_EQ(files.load()->shaHash, *hash);
    };
    std::thread a(saveOften, "a", 50), b(saveOften, "b", 50);
    a.join(), b.join();
    EXPECT_TRUE(files.loadHash());
    expectFit();
    for (int round = 0; round < 20; ++round) {
        // Only the calling thread lives on in a forked child, so both threads have to be joined
        // before this.
        pid_t child = ::fork();
        if (child == 0) {
            // Never ends by itself, so the child cannot return into the test run; the parent's
            // SIGKILL stops it, most likely in the middle of its work.
            for (int i = 0;; ++i) saveOften(i % 2 ? "c" : "d", 1);
        }
        // Waits from 2000 up to 9030 microseconds, 370 more each round, so that the kill falls on
        // different moments of a save.
        std::this_thread::sleep_for(std::chrono::microseconds(2000 + 370 * round));
        ::kill(child, SIGKILL);
        ::waitpid(child, nullptr, 0);
        expectFit();
    }
}
