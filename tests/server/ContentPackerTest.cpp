#include "server/ContentPacker.h"

#include "core/CoreFixture.h"
#include "engine/files/ZipFile.h"

using namespace Game;

TEST(ContentPacker, AChangedHoleIsANewReleaseWithOneNewBundle) {
    World disk;
    auto& folder = disk.part<DataFolder>();
    Folder packed = folder.inside("packed");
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
    EXPECT_EQ(ZipFile(packed.at("courses/" + names[0])).names(),
              (std::vector<std::string>{"blueprints/Blueprints/Courses/lake/Hole01.blueprint",
                                        "courses/lake/hole-01.json", "meshes/courses/lake/hole-01-solid.glb"}));

    folder.write("own/courses/lake/hole-01.json", "{\"par\":4}");
    const int second = pack();
    EXPECT_GT(second, first);
    auto changed = packed.inside("courses").files();
    ASSERT_EQ(changed.size(), 2u);
    EXPECT_NE(changed[0], names[0]);
    EXPECT_EQ(changed[1], names[1]);
    auto manifest = Game::BundleManifest::loadManifestFile(packed, ContentPacker::manifestName(second));
    EXPECT_EQ(manifest.getBundlePath(
                  "Assets/PostLaunchResources/OnDemand/_Resources/Blueprints/Courses/lake/Hole01.blueprint"),
              "courses/" + changed[0]);
    EXPECT_EQ(manifest.getBundlePath(
                  "Assets/PostLaunchResources/OnDemand/_Resources/Blueprints/GolfBalls/dew_1/Images/ball.png"),
              "balls/" + packed.inside("balls").files().at(0));

    folder.write("own/courses/lake/hole-01.json", "{\"par\":5}");  // as long as before
    const int third = pack();
    EXPECT_GT(third, second);
    packed.remove("courses/" + changed[1]);
    EXPECT_EQ(pack(), third);
    EXPECT_TRUE(packed.exists("courses/" + changed[1]));

    folder.remove("packed");
    EXPECT_GT(ContentPacker({folder.at("own")}, packed).pack(SystemClock().utc() + 1min), third);
}
