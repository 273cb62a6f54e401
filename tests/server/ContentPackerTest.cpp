/*
 * Runs the packer over small made-up folders and checks which bundles and release numbers come
 * out. Two source folders feed one packed folder, and a release is read back through its manifest,
 * which maps an asset to its bundle. The first test follows one hole through changes and losses,
 * the second the removal of old releases. Later steps build on the files and numbers left by the
 * earlier ones, so their order matters.
 */
#include "server/ContentPacker.h"

#include "core/CoreFixture.h"
#include "engine/files/ZipFile.h"

using namespace Game;

TEST(ContentPacker, AChangedHoleIsANewReleaseWithOneNewBundle) {
    World disk;
    auto& folder = disk.part<DataFolder>();
    Folder packed = folder.inside("packed");
    // Builds a new packer for each release, so no state of the object carries over from one to the
    // next.
    auto pack = [&] { return ContentPacker({folder.at("own"), folder.at("made")}, packed).pack(); };
    folder.write("own/courses/lake/hole-01.json", "{}");
    folder.write("made/meshes/courses/lake/hole-01-solid.glb", "ground");
    folder.write("made/meshes/courses/lake/hole-02.glb", "ground");
    folder.write("made/blueprints/Blueprints/Courses/lake/Hole01.blueprint", "Hole");
    folder.write("own/courses/lake/hole-01.txt", "par=4");
    folder.write("own/pictures/coin.png", "comes with the game");
    folder.write("own/pictures/Blueprints/GolfBalls/dew_1/Images/ball.png", "ball");
    const int first = pack();
    EXPECT_EQ(pack(), first);
    auto names = packed.inside("courses").files();
    ASSERT_EQ(names.size(), 2u);
    // The three parts of hole 1 come from both source folders and meet in one zip. Its hole-01.txt
    // stays out.
    EXPECT_EQ(ZipFile(packed.at("courses/" + names[0])).names(),
              (std::vector<std::string>{"blueprints/Blueprints/Courses/lake/Hole01.blueprint",
                                        "courses/lake/hole-01.json", "meshes/courses/lake/hole-01-solid.glb"}));

    const auto bundleOf = [&](int release, const std::string& asset) {
        const auto manifest = Game::BundleManifest::loadManifestFile(packed, ContentPacker::manifestName(release));
        return manifest.getBundlePath("Assets/PostLaunchResources/OnDemand/_Resources/Blueprints/" + asset)
            .value_or("");
    };
    const std::string hole = "Courses/lake/Hole01.blueprint";
    folder.write("own/courses/lake/hole-01.json", "{\"par\":4}");
    const int second = pack();
    EXPECT_GT(second, first);
    // Hole 2 keeps its bundle, and hole 1 has its old one beside the new one: 2 + 1 = 3.
    EXPECT_EQ(packed.inside("courses").files().size(), 3u);
    EXPECT_NE(bundleOf(second, hole), bundleOf(first, hole));
    EXPECT_EQ(bundleOf(second, "GolfBalls/dew_1/Images/ball.png"), "balls/" + packed.inside("balls").files().at(0));

    // A comparison by file size alone would miss this change.
    folder.write("own/courses/lake/hole-01.json", "{\"par\":5}");  // as long as before
    const int third = pack();
    EXPECT_GT(third, second);
    // A lost bundle is made again under the same release number, since no content has changed.
    packed.remove(bundleOf(third, hole));
    EXPECT_EQ(pack(), third);
    EXPECT_TRUE(packed.exists(bundleOf(third, hole)));

    folder.remove("packed");
    // With the packed folder gone there is no earlier release to count from. The number must still
    // rise, here with a time one minute ahead.
    EXPECT_GT(ContentPacker({folder.at("own")}, packed).pack(SystemClock().utc() + 1min), third);
}

TEST(ContentPacker, AReleaseStaysWithItsGroundAsLongAsItIsInUse) {
    World disk;
    auto& folder = disk.part<DataFolder>();
    const Folder packed = folder.inside("packed");
    const ContentPacker packer({folder.at("own"), folder.at("made")}, packed);
    std::vector<int> releases;
    for (int cup = 0; cup < 6; ++cup) {
        folder.write("made/courses/lake/hole-01.json", "{\"cup\":" + std::to_string(cup) + "}");
        releases.push_back(ContentPacker(packer).pack());
    }
    // This changes the release but no hole, so seven releases share six hole bundles.
    folder.write("made/shots/lake/hole-01.zip", "other golf on the same ground");
    releases.push_back(ContentPacker(packer).pack());
    EXPECT_GT(releases[6], releases[5]);
    EXPECT_EQ(packed.inside("courses").files().size(), 6u);

    packer.removeOldReleases({releases[1]});
    for (std::size_t i = 0; i < releases.size(); ++i) {
        // Release 1 stays because it is named as in use, and 4, 5 and 6 as the latest three.
        const bool stays = i == 1 || i >= 4;
        EXPECT_EQ(packed.exists(ContentPacker::manifestName(releases[i])), stays) << i;
        // Release 6 was packed without a new cup, so its ground still says cup 5, hence the min.
        EXPECT_EQ(
            packed.read(ContentPacker::groundName(releases[i]) + "/courses/lake/hole-01.json"),
            stays ? std::optional("{\"cup\":" + std::to_string(std::min(i, std::size_t(5))) + "}") : std::nullopt);
    }
    // Releases 5 and 6 share a bundle, which leaves those of cups 1, 4 and 5.
    EXPECT_EQ(packed.inside("courses").files().size(), 3u);
}
