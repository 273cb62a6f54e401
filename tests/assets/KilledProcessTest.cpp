/*
 * Plays one update from release 7 to release 8 again and again, letting it get one change further
 * each time, until a run comes to its end. Each round starts from a fresh copy of a device that
 * finished release 7, so no round sees the traces of another. A second player then starts on what
 * was left, and the server's notes show what it still had to fetch.
 */
#include "KilledProcess.h"
#include "assets/ContentServer.h"

using namespace Game;

// An update over a bad line: it is whole after the next start, fetches only what is missing, and leaves nothing behind.
TEST(KilledProcess, TheNextStartIsWhole) {
    ContentServer server;
    World storage;
    const Folder& disk = storage.part<DataFolder>();
    const std::string bundles = "DownloadedAssets/DownloadedBundles/android";
    // The width tells the releases apart: the lake is 10 wide in release 7 and 11 in release 8.
    auto lake = [&](int width) {
        return ContentServer::Files{{"pictures/Images/lake.png", encodePng(Image(width, 4))},
                                    {"meshes/lake.glb", std::string(600'000, 'a')}};
    };
    LogCapture log;
    server.put("courses/lake_01_a", lake(10), {"common_a"});
    server.put("common_a", {{"pictures/Images/flag.png", encodePng(Image(20, 4))}});
    server.release(7);
    {
        // The block ends this player before its folder is copied.
        ContentPlayer player(server, disk.at("before"));
        player.start();
        ASSERT_EQ(player.loadLater("lake"), 10);
    }
    server.put("courses/lake_01_b", lake(11), {"common_a"});
    // The same content again, as release 8 must name this bundle too. A device that has it should
    // not ask for it.
    server.put("common_a", {{"pictures/Images/flag.png", encodePng(Image(20, 4))}});
    server.release(8);

    int change = 0, status = killed;
    while (status == killed) {
        // The copy needs an empty place, since it fails on files that already exist.
        disk.remove("now");
        std::filesystem::copy(disk.at("before"), disk.at("now"), std::filesystem::copy_options::recursive);
        status = runUntilChange(change + 1, [&] {
            // The first answer breaks off after 300 bytes, the second lacks its last byte, and
            // later ones are left whole.
            server.faults["lake_01_b"] = {[](auto&, auto& reply) { reply.breaksAfter = 300; },
                                          [](auto&, auto& reply) { reply.response.body.pop_back(); }};
            ContentPlayer player(server, disk.at("now"));
            player.start();
            return player.loadLater("lake") == 11 ? 0 : 1;
        });
        ASSERT_TRUE(status == 0 || status == killed) << "after change " << change;

        // Looked up before the next player starts, as that one would put the bundle there itself.
        // It decides between no request and a single one.
        const bool wasThere = disk.exists("now/" + bundles + "/courses/lake_01_b");
        server.forgetAnswers();
        ContentPlayer player(server, disk.at("now"));
        player.start();
        EXPECT_EQ(player.assets->getManifestId(), 8) << change;
        EXPECT_EQ(player.loadLater("lake"), 11) << change;
        EXPECT_EQ(server.timesAsked("lake_01_b"), wasThere ? 0 : 1) << change;
        EXPECT_EQ(server.timesAsked("common_a"), 0) << change;
        // The whole list is compared, so a partial file or the old lake_01_a would be noticed.
        EXPECT_EQ(disk.inside("now/" + bundles).files(), (std::vector<std::string>{"common_a", "manifest.json"}));
        EXPECT_EQ(disk.inside("now/" + bundles + "/courses").files(), std::vector<std::string>{"lake_01_b"}) << change;
        ++change;
    }
    // The last round is counted too: 8 means seven killed runs and one that got through.
    EXPECT_GT(change, 7);  // the old bundle, the manifest, three transfers, a bad file, the new bundle
}
