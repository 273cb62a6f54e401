/*
 * Checks pictures that are loaded by their address instead of from a bundle: how long they are
 * kept, under which address they are found, and what happens when a file is damaged or the disk is
 * full. The fixture's server and device folder outlive the players, so a test can restart a device
 * and count what was fetched again. Two further tests cover the resizing of a texture and the file
 * that lists the cached pictures.
 */
#include <unistd.h>

#include "assets/ContentServer.h"
#include "core/ContentHost.h"

using namespace Game;

namespace {

struct StreamedAssetsTest : testing::Test {
    Texture2D load(ContentPlayer& player, const std::string& url) {
        // Gives nullptr both for a refused load and for one still pending when runUntil() gives
        // up.
        auto promise = player.assets->loadTexture(url);
        player.runUntil([&] { return !promise.isPending(); });
        return promise.isResolved() ? promise.value() : nullptr;
    }
    ContentServer server;
    World storage;
    std::filesystem::path device = storage.part<DataFolder>().at("");
    const std::string url = "http://images/content/android/cup.png";
    LogCapture log;
};

}

TEST_F(StreamedAssetsTest, APictureIsFetchedOnceAndKeptForTwoWeeks) {
    server.folder().write("cup.png", encodePng(Image(12, 3)));
    Instant now = ManualClock().utc();
    {
        ContentPlayer player(server, device, now);
        // The second call comes while the first is still pending and has to get the same promise,
        // so that one request serves both.
        auto first = player.assets->loadTexture(url), second = player.assets->loadTexture(url);
        EXPECT_EQ(first, second);
        EXPECT_EQ(load(player, url)->width, 12);
        EXPECT_TRUE(player.assets->pictures().isStreamedAssetCached(url));
        EXPECT_EQ(load(player, ""), nullptr);
        EXPECT_EQ(load(player, "http://images/content/android/none.png"), nullptr);
    }
    // The days count from the first load, and each use begins a new two weeks. Day 26 is 13 days
    // after the use on day 13, so nothing is fetched; day 41 is 15 days after day 26, so the count
    // rises to 2.
    for (auto [days, timesAsked] : {std::pair{13, 1}, {26, 1}, {41, 2}}) {
        ContentPlayer player(server, device, now + std::chrono::days(days));
        EXPECT_EQ(load(player, url)->width, 12) << days;
        EXPECT_EQ(server.timesAsked("cup.png"), timesAsked) << days;
    }
}

// The server of this machine has another port on another evening.
TEST_F(StreamedAssetsTest, TheHostsOwnPicturesAreFoundAtItsPresentAddress) {
    server.folder().write("cup.png", encodePng(Image(12, 3)));
    ContentPlayer player(server, device);
    player.world.part<ContentHost>().images = "http://images/content/android";
    // Both stored forms lead to the one present address, so the second is served without another
    // request.
    for (const char* stored : {"/images/cup.png", "http://127.0.0.1:41373/images/cup.png"})
        EXPECT_TRUE(load(player, stored)) << stored;
    EXPECT_EQ(server.timesAsked("cup.png"), 1);
}

TEST_F(StreamedAssetsTest, DamagedPicturesAreNotShownAndNotKept) {
    server.folder().write("cup.png", "no picture");
    ContentPlayer player(server, device);
    EXPECT_EQ(load(player, url), nullptr);
    // The address is the same as before, so this load succeeds only if the bad answer was not
    // kept.
    server.folder().write("cup.png", encodePng(Image(12, 3)));
    EXPECT_TRUE(load(player, url));
    // A picture still in memory could hide the damage done to its file in the next line.
    player.assets->unloadUnusedStreamedAssetCache();
    player.world.part<DataFolder>().write("DownloadedAssets/" + computeGuidHashFor(url), "damaged");
    EXPECT_TRUE(load(player, url));
    player.assets->deleteDownloadedAssets();
    EXPECT_FALSE(player.assets->pictures().isStreamedAssetCached(url));
}

TEST_F(StreamedAssetsTest, AFullDiskIsToldAndThePictureShown) {
    server.folder().write("cup.png", encodePng(Image(12, 3)));
    ContentPlayer player(server, device);
    // A file is written beside its place first, under a name with the number of the write in this process.
    const std::string file = "DownloadedAssets/" + computeGuidHashFor(url) + "." + std::to_string(::getpid()) + "-";
    std::filesystem::create_directories(device / "DownloadedAssets");
    // Every write to /dev/full fails for lack of space. The number of the next write depends on
    // what ran earlier in this process, so a wide range of names is prepared.
    for (int write = 0; write < 10'000; ++write)
        std::filesystem::create_symlink("/dev/full", device / (file + std::to_string(write) + ".part"));
    EXPECT_TRUE(load(player, url));
    ASSERT_EQ(player.failures.size(), 1u);
    EXPECT_FALSE(player.assets->pictures().isStreamedAssetCached(url));
}

TEST(ReadableTexture, KeepsItsColoursInAnotherSize) {
    Image source(40, 40);
    for (int y = 0; y < 40; ++y)
        for (int x = 0; x < 40; ++x) source.at(x, y)[x < 20 ? 0 : 2] = source.at(x, y)[3] = 255;
    // Each new pixel stands for 4 by 8 old ones. Column 1 comes from columns 4 to 7 and column 8
    // from 32 to 35, both well away from the change of colour at 20.
    Texture2D small = Game::createReadableTexture(source, 10, 5);
    ASSERT_EQ(small->pixels.size(), 10 * 5 * 4u);
    EXPECT_EQ(small->colorAt(1, 2), Color(1, 0, 0, 1));
    EXPECT_EQ(small->colorAt(8, 2), Color(0, 0, 1, 1));
}

TEST_F(StreamedAssetsTest, TheListOfCachedFilesSurvivesItsOwnDamage) {
    // Stored files are named by this hash, so another result would leave the pictures on a device
    // unfound.
    EXPECT_EQ(computeGuidHashFor("abc"), "98500190-d23c-b04f-d696-3f7d28e17f72");
    Folder folder = storage.part<DataFolder>().inside("cache");
    World::Scope scope(storage);
    {
        StreamedAssetDB db(folder);
        db.update("first"), db.update("second");
    }
    std::string bytes = *folder.read(StreamedAssetDB::filename);
    // The 5 and 6 are the lengths of the two names; the sum is 41 bytes.
    EXPECT_EQ(bytes.size(), 4 + (1 + 5 + 8) + (1 + 6 + 8) + 8u);
    // Cutting 9 of the 41 bytes leaves 32, one short of the 33 at which the second entry ends, so
    // only the first survives. Five bytes end inside the first entry.
    for (auto [size, hasFirst, hasSecond] :
         {std::tuple{bytes.size(), true, true}, {bytes.size() - 9, true, false}, {std::size_t(5), false, false}}) {
        folder.write(StreamedAssetDB::filename, std::string_view(bytes).substr(0, size));
        StreamedAssetDB db(folder);
        EXPECT_EQ(db.exists("first"), hasFirst) << size;
        EXPECT_EQ(db.exists("second"), hasSecond) << size;
    }
}
