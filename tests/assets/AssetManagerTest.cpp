/*
 * Plays content downloads of a test device against a test server, and checks what the asset
 * manager shows, what it asks for and what it leaves on the disk. The fixture releases two bundles
 * as number 7; a test then breaks replies, puts out other releases or ends the player, and loads
 * again. Pictures are told apart by their width, and 0 stands for no picture. What one player
 * leaves on the device is there for the next on the same path, so the order of players and loads
 * within a test matters.
 */
#include "assets/ContentServer.h"

#include <thread>

#include "core/events/EventHub.h"
#include "engine/files/Preferences.h"
#include "engine/random/Random.h"

using namespace Game;

namespace {

// The width is what the tests read back: 10 is the lake of the first release, 11 that of a later
// one, 20 the flag. The height plays no part.
std::string picture(int width) { return encodePng(Image(width, 4)); }

// Does not get smaller in an archive.
std::string noise(std::size_t size) {
    std::string bytes;
    // The fixed seed gives the same bytes on each call. A bundle that is put again with the same
    // size therefore has the same content, and a test can bring an old one back.
    Random random(7);
    while (bytes.size() < size) bytes += char(random.between(0, 256));
    return bytes;
}

struct AssetManagerTest : testing::Test {
    AssetManagerTest() {
        // The noise makes this bundle larger than 300'000 bytes, so that the cuts at 50'000,
        // 100'000 and 280'000 in the tests fall inside it. It needs `common_a`, which therefore
        // comes along when the lake is loaded.
        server.put("courses/lake_01_a",
                   {{"pictures/Images/lake.png", picture(10)}, {"meshes/lake.glb", noise(300'000)}}, {"common_a"});
        server.put("common_a", {{"pictures/Images/flag.png", picture(20)}});
        server.release(7);
    }
    ContentServer server;
    World storage;  // what stays on the device
    // Made from `storage`, so it has to stay declared below it: members are initialised in the
    // order of their declaration.
    std::filesystem::path device = storage.part<DataFolder>().at("");
    LogCapture log;
};

// The server says that there is other content.
void announce(ContentPlayer& player) {
    // The event carries no release number. Which release it is, the manager finds out from the
    // server in `ensureCorrectManifest`.
    Published<DLCManifestUpdatedEvent> announced;
    player.world.frame();
    announced.publish({});
    player.world.frame();
}

// False means either that the release in use is still the right one or that the new one could not
// be had, so callers also look at the manifest's id or at the failures. A failed ASSERT leaves
// this helper, but the test goes on.
void expectUpdate(ContentPlayer& player, bool expected) {
    auto changed = player.assets->ensureCorrectManifest();
    ASSERT_TRUE(player.runUntil([&] { return !changed.isPending(); }));
    EXPECT_EQ(changed.value(), expected);
}

}

// A download that broke off behind its last byte has no rest that could be asked for.
TEST_F(AssetManagerTest, AFileThatCameTooLongStartsOver) {
    // The added text has 18 bytes, and the line breaks one byte before its end: 17 bytes too many
    // are on the device by then. Going on from there would ask for a range behind the end of the
    // file. The second request meets no fault.
    server.faults["lake_01_a"] = {[](auto&, auto& reply) {
        reply.response.body += "more than there is";
        reply.breaksAfter = reply.response.body.size() - 1;
    }};
    ContentPlayer player(server, device);
    player.start();
    EXPECT_EQ(player.loadLater("lake"), 10);
    EXPECT_EQ(player.failures.size(), 0u);
}

// A cut, a server that ignores where to go on, and a file of the wrong size: the content arrives all the same.
TEST_F(AssetManagerTest, AnUpdateArrivesOverABadLine) {
    ContentPlayer player(server, device);
    player.start();
    EXPECT_EQ(player.loadLater("lake"), 10);
    EXPECT_EQ(player.loadNow("flag"), 20);
    // Goes by way of a sprite, so that one still made of the old picture would be noticed after
    // the update.
    auto shownWidth = [&] { return player.assets->load<Sprite>(player.pathOf("lake"))->size.x; };
    EXPECT_EQ(shownWidth(), 10);

    server.put("courses/lake_01_b",
               {{"pictures/Images/lake.png", picture(11)},
                {"blueprints/Blueprints/Courses/lake/Hole01.blueprint", "Node\n  Node flag\n"},
                {"meshes/lake.glb", noise(300'001)}},
               {"common_a"});
    // The same picture as before, so the copy on the device still fits the new release. The check
    // below that nobody asks for this bundle rests on it.
    server.put("common_a", {{"pictures/Images/flag.png", picture(20)}});
    server.release(8);
    // One fault is used up by each request for this bundle, in this order. The fourth request
    // finds none left and gets the plain answer.
    server.faults["lake_01_b"] = {
        [](auto&, auto& reply) { reply.breaksAfter = 100'000; },
        [this](auto&, auto& reply) {
            // The request asks for the rest only, so the whole file has to be read from the
            // server's folder to answer as a server that does not know ranges.
            reply.response = {.status = 200, .body = *server.folder().read("courses/lake_01_b")};
            reply.breaksAfter = 50'000;
        },
        [](auto&, auto& reply) { reply.response.body.pop_back(); },
    };
    server.forgetAnswers();
    announce(player);
    expectUpdate(player, true);
    EXPECT_EQ(player.assets->getManifestId(), 8);
    // The old bundle goes with the update itself, before anybody has loaded the new lake.
    EXPECT_FALSE(
        player.world.part<DataFolder>().exists("DownloadedAssets/DownloadedBundles/android/courses/lake_01_a"));
    EXPECT_EQ(player.loadLater("lake"), 11);
    EXPECT_EQ(player.loadNow("lake"), 11);
    EXPECT_EQ(shownWidth(), 11);
    const std::string hole = player.assets->constructAssetPath(false, "Blueprints/Courses/lake/Hole01", ".blueprint");
    Node* made = player.assets->instantiateBlueprint(hole);
    EXPECT_TRUE(made && made->child("flag"));
    auto later = player.assets->instantiateBlueprintAsync(hole);
    ASSERT_TRUE(player.runUntil([&] { return later.isResolved(); }));
    EXPECT_TRUE(later.value()->child("flag"));
    // The first try gets 100'000 bytes, and the second asks from there. Its answer is the whole
    // file with status 200, so the old bytes must be dropped; it breaks after 50'000, where the
    // third goes on. That one ends a byte short without a break, so the file has the wrong size
    // and the fourth starts from the beginning.
    EXPECT_EQ(server.rangesAsked("lake_01_b"), (std::vector<std::string>{"", " bytes=100000-", " bytes=50000-", ""}));
    EXPECT_EQ(server.timesAsked("common_a"), 0);  // still there
    auto& downloads = player.assets->downloads();
    // Bytes that were thrown away and fetched again must not be counted twice, or the progress
    // would end above its total.
    EXPECT_EQ(downloads.bytesDownloaded(), downloads.totalBytesToDownload());

    // What an older release listed comes again without a new start of the game.
    server.put("courses/lake_01_a", {{"pictures/Images/lake.png", picture(10)}, {"meshes/lake.glb", noise(300'000)}});
    server.release(9);
    announce(player);
    expectUpdate(player, true);
    EXPECT_EQ(player.loadNow("lake"), 10);
    EXPECT_TRUE(player.failures.empty());
}

// Wherever the process ends, the next start has everything after fetching what is missing, and nothing twice.
TEST_F(AssetManagerTest, AProcessMayEndAtAnyMoment) {
    for (int frames = 0; frames < 24; ++frames) {
        World fresh;
        std::filesystem::path data = fresh.part<DataFolder>().at("");
        server.forgetAnswers();
        {
            ContentPlayer player(server, data);
            // Begun by hand, so that frames are counted from the first step of the start and the
            // player can also end in the middle of it.
            player.startup = player.assets->startRoutine(player.assets->startupInitializer());
            bool isAsked = false;
            for (int i = 0; i < frames; ++i) {
                player.world.frame();
                // The lake is asked for once, in the first frame that finds the start finished.
                // With few frames the process ends before that.
                if (!isAsked && !player.assets->isRunning(player.startup)) {
                    isAsked = true;
                    player.assets->loadAsync<Image>(player.pathOf("lake"), [](const Game::Texture2D&) {});
                }
            }
        }
        // Looked up after the player is gone, as a new process would find it. A file under this
        // name counts as whole: the next run must not ask for it, and otherwise asks exactly once.
        bool wasThere = fresh.part<DataFolder>().exists("DownloadedAssets/DownloadedBundles/android/courses/lake_01_a");
        server.forgetAnswers();
        ContentPlayer player(server, data);
        player.start();
        EXPECT_EQ(player.loadLater("lake"), 10) << frames;
        EXPECT_EQ(server.timesAsked("lake_01_a"), wasThere ? 0 : 1) << frames;
    }
}

TEST_F(AssetManagerTest, ABundleThatWasCancelledCanBeAskedForAtOnce) {
    enum Moment { Queued = 0, Running = 2, WaitingForAnotherTry = 20 };  // frames
    for (auto moment : {Queued, Running, WaitingForAnotherTry}) {
        World fresh;
        ContentPlayer player(server, fresh.part<DataFolder>().at(""));
        player.start();
        // Breaks the first answer, which leads to the wait for another try that the last of the
        // three moments needs.
        server.faults["lake_01_a"] = {[](auto&, auto& reply) { reply.breaksAfter = 100'000; }};
        server.forgetAnswers();
        auto& downloads = player.assets->downloads();
        std::optional<int> first;
        player.assets->loadAsync<Image>(player.pathOf("lake"),
                                        [&](const Game::Texture2D& image) { first = image ? image->width : 0; });
        for (int i = 0; i < moment; ++i) player.world.frame();
        downloads.cancelBundleDownloads();
        // No frame has passed since the cancel, so the callback must have come from within it,
        // without an image. An empty optional would mean that the load still waits.
        EXPECT_EQ(first, 0);
        if (moment == Running) server.faults.clear();  // its answer is on the way
        auto second = downloads.downloadBundlesForAssets({player.pathOf("lake")});
        ASSERT_TRUE(player.runUntil([&] { return !second.isPending(); })) << moment;
        EXPECT_TRUE(second.isResolved()) << moment;
        for (int i = 0; i < 600; ++i) player.world.frame();
        // Two requests at each moment, by different ways. Queued: the first load never asked, and
        // the second meets the fault and tries again. Running: one request was out, and the second
        // needs one more, as its fault was cleared. Waiting: the first broke, and the second
        // succeeds. The 600 frames before give a forgotten try the time to show itself as a third.
        EXPECT_EQ(server.rangesAsked("lake_01_a").size(), 2u) << moment;  // nothing of the first comes later
        EXPECT_EQ(player.loadNow("lake"), 10);
        EXPECT_TRUE(player.failures.empty());
    }
}

// Also when it is called off while a piece is on its way to the disk.
TEST_F(AssetManagerTest, WhatIsWrittenBesideTheFrameIsWhole) {
    for (int frames : {0, 2, 3, 4, 6}) {
        World fresh;
        const auto& files = fresh.part<DataFolder>();
        ContentPlayer player(server, files.at(""), ManualClock().utc(), true);
        player.start();
        auto& downloads = player.assets->downloads();
        downloads.downloadBundles({"courses/lake_01_a"}).catchError([] { return std::string(); });
        for (int i = 0; i < frames; ++i) player.world.frame();
        downloads.cancelBundleDownloads();
        // Set after the cancel, so it hits the second download: that one has to go on from its own
        // rest as well, near the end of the file.
        server.faults["lake_01_a"] = {[](auto&, auto& reply) { reply.breaksAfter = 280'000; }};
        auto again = downloads.downloadBundles({"courses/lake_01_a"});
        ASSERT_TRUE(player.runUntil([&] { return !again.isPending(); })) << frames;
        // Compares the bytes and not just the size, because a late piece of the first download
        // could leave a file of the right length with wrong content. EXPECT_TRUE keeps a failure
        // from printing the whole bundle.
        EXPECT_TRUE(files.read("DownloadedAssets/DownloadedBundles/android/courses/lake_01_a") ==
                    server.folder().read("courses/lake_01_a"))
            << frames;
    }
}

// A slow frame can make several tries due at once. The first one ends, and whoever hears of it calls off the others.
TEST_F(AssetManagerTest, WhatWasCalledOffIsNotTriedAgain) {
    ContentPlayer player(server, device);
    player.start();
    auto& downloads = player.assets->downloads();
    server.faults["lake_01_a"] = {[](auto&, auto& reply) { reply.breaksAfter = 100'000; }};
    server.faults["common_a"] = {[](auto&, auto& reply) {  // right after its last byte
        // The limit is the old size and the body is then one byte longer, so the line does break,
        // yet the file has arrived in full. The next try for it has nothing left to fetch.
        reply.breaksAfter = reply.response.body.size();
        reply.response.body += "x";
    }};
    downloads.downloadBundles({"courses/lake_01_a"}).catchError([] { return std::string(); });
    auto common = downloads.downloadBundles({"common_a"});
    common.then(player.assets.get(), [&] { downloads.cancelBundleDownloads(); });
    for (int i = 0; i < 20; ++i) player.world.frame();
    // Both answers have broken by now and wait for another try. The jump makes the two tries due
    // in the same frame; `common_a` is done in it, its handler cancels, and the lake must not be
    // asked for a second time.
    player.clock->advance(5);
    player.world.frame();
    ASSERT_TRUE(common.isResolved());
    for (int i = 0; i < 20; ++i) player.world.frame();
    EXPECT_EQ(server.timesAsked("lake_01_a"), 1);
}

// Whoever hears first that all was cancelled may ask anew, before the others have heard of it.
TEST_F(AssetManagerTest, ACancelledBatchLeavesTheNextOneAlone) {
    ContentPlayer player(server, device);
    player.start();
    auto& downloads = player.assets->downloads();
    std::optional<Promise<std::string>> again;
    for (int i = 0; i < 2; ++i)
        downloads.downloadBundles({i == 0 ? "common_a" : "courses/lake_01_a"})
            .catchError(player.assets.get(), [&](const Failure&) {
                // Only the first handler asks anew, for both bundles, while the other old download
                // has yet to hear of the cancel. Its end must not take the new request for the
                // same bundle with it.
                if (!again) again = downloads.downloadBundles({"common_a", "courses/lake_01_a"});
                return std::string();
            });
    downloads.cancelBundleDownloads();
    ASSERT_TRUE(again);
    ASSERT_TRUE(player.runUntil([&] { return !again->isPending(); }));
    EXPECT_TRUE(again->isResolved());
}

// A round may begin while content is still on its way.
TEST_F(AssetManagerTest, TheScreenStaysOnForWhoeverStillNeedsIt) {
    ContentPlayer player(server, device);
    player.start();
    auto lake = player.assets->downloads().downloadBundles({"courses/lake_01_a"});
    EXPECT_TRUE(player.screen->isOn);
    // The test itself is a second holder of the screen, next to the download. When the download is
    // done and lets go, the screen must stay on until this holder lets go too.
    player.screen->keepAwake(this);
    ASSERT_TRUE(player.runUntil([&] { return lake.isResolved(); }));
    player.world.frame();
    EXPECT_TRUE(player.screen->isOn);
    player.screen->letSleep(this);
    EXPECT_FALSE(player.screen->isOn);
}

// The end of the request that was under way then does not count for the new one.
TEST_F(AssetManagerTest, APausedDownloadStartsOver) {
    ContentPlayer player(server, device);
    player.start();
    auto& downloads = player.assets->downloads();
    auto lake = downloads.downloadBundlesForAssets({player.pathOf("lake")});
    // Three rounds, so that the pause meets the request at different stages. Each round drops what
    // is under way and begins it again.
    for (int frames = 1; frames < 4; ++frames) {
        player.world.frame();
        downloads.pauseAllDownloads();
        downloads.resumeAllDownloads(false);
    }
    ASSERT_TRUE(player.runUntil([&] { return !lake.isPending(); }));
    EXPECT_TRUE(lake.isResolved());
    EXPECT_EQ(downloads.bytesDownloaded(), downloads.totalBytesToDownload());
}

TEST_F(AssetManagerTest, ALoadThatWaitsForACancelledDownloadEndsQuietly) {
    ContentPlayer player(server, device);
    player.start();
    // Runs while the server answers, so the cancel comes in the middle of the blocking load. That
    // load returns nothing, and a cancel is not counted as a failure.
    server.faults["lake_01_a"] = {[&](auto&, auto&) { player.assets->downloads().cancelBundleDownloads(); }};
    EXPECT_EQ(player.loadNow("lake"), 0);
    // Nothing arrives during a pause, so a blocking load that waited for its bundle would not come
    // back.
    player.assets->downloads().pauseAllDownloads();
    EXPECT_EQ(player.loadNow("lake"), 0);
    EXPECT_TRUE(player.failures.empty());

    // One that was asked for meanwhile, and whose file is there when its turn comes, is done.
    auto waiting = player.assets->downloads().downloadBundles({"common_a"});
    // Puts the file there behind the manager's back while its download is queued. The download has
    // to look at the disk when its turn comes, and not when it was asked for.
    player.world.part<DataFolder>().write("DownloadedAssets/DownloadedBundles/android/common_a",
                                          *server.folder().read("common_a"));
    player.assets->downloads().resumeAllDownloads(true);
    ASSERT_TRUE(player.runUntil([&] { return waiting.isResolved(); }));
    EXPECT_EQ(server.timesAsked("common_a"), 0);
    EXPECT_EQ(player.loadNow("lake"), 10);
}

// A load that needs the bundle at once finishes the download that others have begun.
TEST_F(AssetManagerTest, BothWaysOfLoadingMeetInABundle) {
    for (int frames = 0; frames < 5; ++frames) {
        ContentPlayer player(server, device);
        player.start();
        std::optional<int> later;
        player.assets->loadAsync<Image>(player.pathOf("lake"),
                                        [&](const Game::Texture2D& image) { later = image ? image->width : 0; });
        for (int i = 0; i < frames; ++i) player.world.frame();
        EXPECT_EQ(player.loadNow("lake"), 10) << frames;
        player.runUntil([&] { return later.has_value(); });
        EXPECT_EQ(later, 10) << frames;
    }
    // The five rounds share one device, so the first has to fetch the bundle and the later ones
    // find it on the disk. In those, the two ways of loading meet while it is being opened.
    EXPECT_EQ(server.timesAsked("lake_01_a"), 1);
}

// What is still being opened when another release comes does not stay open.
TEST_F(AssetManagerTest, NothingOfAnOldReleaseComesLate) {
    ContentPlayer player(server, device);
    player.start();
    EXPECT_EQ(player.loadNow("lake"), 10);
    // Closes the bundle again, so that the load below has to open it anew and the second call can
    // come in between.
    player.assets->unloadAllAssetBundles();
    bool isOver = false;
    player.assets->loadAsync<Image>(player.pathOf("lake"), [&](const Game::Texture2D&) { isOver = true; });
    player.assets->unloadAllAssetBundles();
    // An empty manifest stands for the other release. It lists no lake, so a mesh that turns up
    // afterwards can only come from the late opening.
    player.world.part<Game::AssetSettings>().loadedBundleManifest = std::make_shared<Game::BundleManifest>();
    ASSERT_TRUE(player.runUntil([&] { return isOver; }));
    EXPECT_FALSE(player.world.part<Content>().exists("meshes/lake.glb"));
}

TEST_F(AssetManagerTest, ABundleThatIsNotListedCannotBeLoaded) {
    ContentPlayer player(server, device);
    player.start();
    // A copy is changed and put in place of the old manifest, since the one in use is shared and
    // may not be altered.
    auto manifest = *player.world.part<Game::AssetSettings>().loadedBundleManifest;
    manifest.deployedBundles.erase("courses/lake_01_a");
    player.world.part<Game::AssetSettings>().loadedBundleManifest =
        std::make_shared<const Game::BundleManifest>(manifest);
    EXPECT_EQ(player.loadNow("lake"), 0);
    EXPECT_EQ(player.loadLater("lake"), 0);
    EXPECT_TRUE(log.contains("it does not list: courses/lake_01_a"));
}

TEST_F(AssetManagerTest, WhatWasAskedForLastComesFirst) {
    for (std::string name : {"a", "b", "c", "d", "e"})
        server.put(name, {{"pictures/Images/" + name + ".png", picture(5)}});
    server.release(8);
    ContentPlayer player(server, device);
    player.start();
    auto& downloads = player.assets->downloads();
    // Pauses are counted: this returns 1, and the resume below brings it back to 0, at which the
    // queue moves again.
    EXPECT_EQ(downloads.pauseAllDownloads(), 1);
    auto early = downloads.downloadBundles({"d", "e"});
    auto late = downloads.downloadBundles({"a", "b", "c"});
    downloads.downloadBundles({"b"}).then(player.assets.get(), [] {});
    server.forgetAnswers();
    player.world.frame();
    EXPECT_TRUE(server.asked.empty());
    EXPECT_EQ(downloads.resumeAllDownloads(false), 0);
    ASSERT_TRUE(player.runUntil([&] { return early.isResolved() && late.isResolved(); }));
    std::string order;
    for (auto& url : server.asked) order += url.back();
    // Each batch goes to the front but keeps its own order: "de", then "abcde". Asking for b once
    // more moves it ahead, which gives "bacde", and it is still fetched just once.
    EXPECT_EQ(order, "bacde");
}

// A load that must answer at once waits for its bundle, and ends whatever the server does.
TEST_F(AssetManagerTest, ABlockingLoadEndsWhenTheServerFails) {
    ContentPlayer player(server, device);
    player.start();
    // Three faults for three tries. A fourth would get the whole bundle, so the 0 below shows that
    // the load gives up by then.
    server.faults["lake_01_a"] = {[](auto&, auto& reply) { reply.breaksAfter = 0; },
                                  [](auto&, auto& reply) { reply.breaksAfter = 0; },
                                  [](auto&, auto& reply) { reply.breaksAfter = 100; }};
    EXPECT_EQ(player.loadNow("lake"), 0);
    EXPECT_EQ(player.failures.size(), 1u);
    EXPECT_TRUE(Folder(device).inside("DownloadedAssets/DownloadedBundles/android/courses").files().empty());
    // A single fault is enough here: the load ends at the server's error without another try,
    // which would have succeeded.
    server.faults["lake_01_a"] = {[](auto&, auto& reply) { reply.response = {.status = 500}; }};
    EXPECT_EQ(player.loadNow("lake"), 0);
    EXPECT_EQ(player.failures.size(), 2u);
    EXPECT_EQ(player.loadNow("lake"), 10);
    player.assets->downloads().pauseAllDownloads();
    EXPECT_EQ(player.loadNow("flag"), 20);  // came with the lake
}

TEST_F(AssetManagerTest, ABrokenBundleIsFetchedAgainOnce) {
    ContentPlayer player(server, device);
    player.start();
    EXPECT_EQ(player.loadNow("lake"), 10);
    auto& folder = player.world.part<DataFolder>();
    const std::string file = "DownloadedAssets/DownloadedBundles/android/courses/lake_01_a";
    player.assets->unloadAllAssetBundles();
    folder.write(file, "damaged");
    // This load finds the damage and returns nothing, but clears the way for the next one, which
    // fetches a new copy.
    EXPECT_EQ(player.loadNow("lake"), 0);
    EXPECT_EQ(player.loadNow("lake"), 10);
    player.assets->unloadAllAssetBundles();
    folder.write(file, "damaged");
    EXPECT_EQ(player.loadLater("lake"), 0);
    EXPECT_EQ(player.loadLater("lake"), 0);  // no third copy in one run
    // One for the first load and one for the repair. After the second damage, neither load may ask
    // again.
    EXPECT_EQ(server.timesAsked("lake_01_a"), 2);
}

// A game that died in a bundle does not open it again; a name that leaves the folder deletes nothing.
TEST_F(AssetManagerTest, TheBundleOfACrashIsDeleted) {
    {
        ContentPlayer player(server, device);
        player.start();
        EXPECT_EQ(player.loadNow("lake"), 10);
        // The name is empty again after a bundle has been opened. One that is still there at the
        // next start tells that the game ended in between, which the next lines imitate; `save`
        // brings it to the disk for the next player.
        EXPECT_EQ(player.world.part<Preferences>().text("LastAttemptedAssetBundleLoad"), "");
        player.world.part<Preferences>().set("LastAttemptedAssetBundleLoad", "courses/lake_01_a");
        player.world.part<Preferences>().save();
        player.world.part<DataFolder>().write("precious", "kept");
    }
    const std::string file = "DownloadedAssets/DownloadedBundles/android/courses/lake_01_a";
    {
        ContentPlayer player(server, device);
        player.start();
        EXPECT_FALSE(player.world.part<DataFolder>().exists(file));
        // Three steps up from DownloadedAssets/DownloadedBundles/android lead to the data folder
        // itself, where `precious` lies. Without the check, the start would delete it.
        player.world.part<Preferences>().set("LastAttemptedAssetBundleLoad", "../../../precious");
        player.world.part<Preferences>().save();
    }
    ContentPlayer player(server, device);
    player.start();
    EXPECT_TRUE(player.world.part<DataFolder>().exists("precious"));
    EXPECT_TRUE(log.contains("refused"));
}

TEST_F(AssetManagerTest, AManifestThatLeavesTheFolderIsRefused) {
    // The last name is made with its length, because a plain literal would end at the zero byte
    // and be the harmless "a".
    for (const std::string& name : std::vector<std::string>{"../secrets", "/etc/passwd", "a//b", "manifest.json",
                                                            "courses/..", std::string("a\0b", 3)}) {
        EXPECT_FALSE(Game::isSafeContentName(name)) << name;
        auto text =
            writeJson(Json::object({{"manifestId", 9}, {"deployedBundles", Json::object({{name, Json::object()}})}}));
        // One bad name makes the whole manifest fail; the entry is not just skipped.
        EXPECT_THROW(Game::BundleManifest::read(text), std::runtime_error) << name;
    }
    EXPECT_TRUE(Game::isSafeContentName("courses/lake_01_a"));
}

TEST_F(AssetManagerTest, AnAssetOutsideTheContentIsRefused) {
    ContentPlayer player(server, device);
    player.start();
    // A real picture lies at the end of that path, so that an empty answer comes from the refusal
    // and not from a missing file.
    storage.part<DataFolder>().write("secret.png", picture(30));
    const std::string out = "Images/../../../../../../.." + (device / "secret").string();
    EXPECT_FALSE(player.assets->load<Image>(out));
    std::optional<bool> isThere;
    player.assets->loadAsync<Image>(out, [&](const Game::Texture2D& image) { isThere = bool(image); });
    player.runUntil([&] { return isThere.has_value(); });
    EXPECT_EQ(isThere, false);
    EXPECT_TRUE(log.contains("refused: it leaves the content"));
}

TEST_F(AssetManagerTest, TheReleasedIdDecides) {
    {
        ContentPlayer player(server, device);
        player.start();
        EXPECT_EQ(player.assets->getManifestId(), 7);
    }
    struct Case {
        std::string released;
        int expected;
    };
    server.put("common_a", {{"pictures/Images/flag.png", picture(21)}});
    server.release(6);
    // The cases share the device, so their order counts. "8x" is not read as 8, and the 7 in use
    // stays. "6" is older and is taken all the same. "99" is a number without a manifest: the
    // player gets -1 and does not fall back to the 6 of the case before.
    for (auto& [released, expected] : {Case{" 7 ", 7}, {"8x", 7}, {"", 7}, {"6", 6}, {"99", -1}}) {
        server.folder().write("released.txt", released);
        ContentPlayer player(server, device);
        player.start();
        EXPECT_EQ(player.assets->getManifestId(), expected) << released;
        EXPECT_EQ(player.assets->throwFailIfNoManifest(), expected < 0);
    }
    ContentPlayer player(server, device);  // with a manifest of the boot configuration nobody asks the server
    server.forgetAnswers();
    auto own = std::make_shared<Game::BundleManifest>();
    own->manifestId = 12;
    player.assets->setManifestOverride(own);
    player.start();
    EXPECT_EQ(player.assets->getManifestId(), 12);
    EXPECT_TRUE(server.asked.empty());
}

TEST_F(AssetManagerTest, AReleaseDuringAnUpdateCountsForTheNextOne) {
    ContentPlayer player(server, device);
    player.start();
    server.release(8);
    announce(player);
    server.forgetAnswers();
    // Slows the line, so that release 9 can come while the manifest of 8 is still on its way.
    player.link->weather().delay = 1s;
    auto first = player.assets->ensureCorrectManifest();
    player.runUntil([&] { return server.timesAsked("manifest_8") == 1; });
    server.release(9);
    announce(player);
    ASSERT_TRUE(player.runUntil([&] { return first.isResolved(); }));
    EXPECT_EQ(player.assets->getManifestId(), 8);
    // The news that came during the first update is not lost: the next call goes to 9, and the one
    // after it finds nothing left to do.
    expectUpdate(player, true);
    EXPECT_EQ(player.assets->getManifestId(), 9);
    expectUpdate(player, false);
}

// Before a release is in use, its bundles can be fetched: by their sizes there.
TEST_F(AssetManagerTest, TheBundlesOfTheNextReleaseComeAhead) {
    ContentPlayer player(server, device);
    player.start();
    // With no new manifest there is nothing to fetch, and the promise is resolved at once.
    EXPECT_TRUE(player.assets->downloadAllBundlesForNewManifest().isResolved());
    server.put("courses/lake_01_b", {{"pictures/Images/lake.png", picture(11)}});
    server.release(8);
    // Set by hand in place of an update. The manifest in use stays 7, which does not list
    // `lake_01_b`, so its size has to come from this one.
    player.assets->downloads().newManifest = std::make_shared<const Game::BundleManifest>(
        Game::BundleManifest::read(*server.folder().read("manifest_8.json")));
    auto all = player.assets->downloadAllBundlesForNewManifest();
    ASSERT_TRUE(player.runUntil([&] { return !all.isPending(); }));
    EXPECT_TRUE(all.isResolved());
    EXPECT_EQ(server.timesAsked("lake_01_b"), 1);
}

// Play does not go on without content.
TEST_F(AssetManagerTest, ALostManifestInMidSessionIsTold) {
    ContentPlayer player(server, device);
    player.start();
    // Names a release for which no manifest was put on the server.
    server.folder().write("released.txt", "8");
    announce(player);
    expectUpdate(player, false);
    EXPECT_EQ(player.failures.size(), 1u);
}

// A soft restart makes a new manager while others still read. (The memory checker sees it.)
TEST(LoadedBundles, ComeWhileOthersReadTheContent) {
    World world;
    World::Scope scope(world);
    const auto& content = world.part<Content>();
    auto first = std::make_unique<Game::LoadedBundles>(world);
    std::atomic<bool> isOver = false;
    std::thread reader([&] {
        while (!isOver) content.exists("meshes/none.glb");
    });
    // The reader has been started by now, so taking a manager down is tried beside it as well as
    // making one. The loop does both a thousand times. Nothing is asserted here.
    first.reset();
    for (int start = 0; start < 1000; ++start) Game::LoadedBundles bundles(world);
    isOver = true;
    // The reader uses `content`, which belongs to `world`, so it has to end before `world` does. A
    // thread that is destroyed without a join also ends the program.
    reader.join();
}
