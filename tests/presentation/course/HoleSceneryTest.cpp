/*
 * Runs the component that brings a hole's picture into the scenery, from a blueprint or by its
 * path. Files are written into a folder of their own that is listed before the usual content, so a
 * test can change or damage one file of a hole. Frames are then run until the picture has come or
 * failed. The tests look at fog and sky, at what remains after the hole is destroyed, and at which
 * losses count as failure.
 */
#include "presentation/course/HoleScenery.h"

#include <gtest/gtest.h>

#include "engine/blueprint/Blueprint.h"
#include "engine/files/Folder.h"
#include "engine/picture/Scenery.h"
#include "engine/world/World.h"

using namespace Game;

// A designer's misty morning, written where any hole can have it.
TEST(HoleScenery, FogAndSkyOfTheHolesBlueprintAreSeenAndGoWithIt) {
    World shelf;
    const Folder own = shelf.part<DataFolder>().inside("own");
    const std::string file = "blueprints/Blueprints/Courses/whisper/Hole03.blueprint", begins = "+ Hole  ";
    const std::string plain = *Folder("build/content").read(file);
    // Gives the colour at the horizon twice: with the hole shown and after it has gone. Each call
    // starts from the plain text, so the words of one call do not pile up in the next.
    const auto horizonWith = [&](const std::string& words) {
        std::string text = plain;
        // The words go right behind the opening of the Hole line; empty words leave the blueprint
        // as it was and give the measure for the others.
        own.write(file, text.insert(text.find(begins) + begins.size(), words));
        World world({.contentFolders = {own.at(""), "content", "build/content"}, .usesThreads = false});
        World::Scope scope(world);
        auto& scenery = world.part<Scenery>();
        auto canvas = scenery.device().target(64, 64);
        Node& hole = Blueprint::load(world, "Courses/whisper/Hole03")->instantiate();
        for (int i = 0; i < 120 && !hole.get<HoleScenery>()->picture(); ++i) world.frame();
        const auto look = [&] {
            scenery.draw(View::perspective({0, 120, 0}, lookRotation(forward), 50, 64, 64), canvas.get());
            const Image image = canvas->read();
            return std::array<int, 3>{image.at(32, 31)[0], image.at(32, 31)[1], image.at(32, 31)[2]};
        };
        const auto seen = look();
        hole.destroy();
        world.frame();
        // The atmosphere is put back by hand, so the second look shows what else the hole may have
        // left behind.
        scenery.atmosphere = {};
        return std::pair(seen, look());
    };
    const auto [usual, left] = horizonWith("");
    const auto [foggy, leftOfFog] =
        horizonWith("HoleData.Fog.FogTint=#D07030 HoleData.Fog.FogStartDistance=50 HoleData.Fog.FogFalloff=400 ");
    // The fog's red and blue are 0xD0 - 0x30 = 160 apart. The plain horizon has to stay under 70,
    // or the fog could not be told from it.
    EXPECT_LT(std::abs(usual[0] - usual[2]), 70);
    EXPECT_NEAR(foggy[0], 0xD0, 24);
    EXPECT_NEAR(foggy[2], 0x30, 40);
    EXPECT_EQ(leftOfFog, left) << "the next hole has it, too";
    const auto [rosy, leftOfSky] = horizonWith("HoleData.SkyBoxOverride=rose ");
    // Only the warmth counts here: red must lead blue by over 4 more than on the usual day.
    EXPECT_GT(rosy[0] - rosy[2], usual[0] - usual[2] + 4);
    EXPECT_EQ(leftOfSky, left);
}

// It does without a designer's own picture of clouds. If its ground is lost, whoever waits for the hole must hear of it.
TEST(HoleScenery, FailsOnlyWithoutItsGround) {
    for (const char* damaged : {"pictures/clouds/mine.png", "meshes/courses/whisper/hole-03.glb"}) {
        World shelf;
        const Folder own = shelf.part<DataFolder>().inside("own");
        // The day asks for clouds called mine, the very picture that the first round damages.
        own.write("courses/whisper/hole-03-day.json", R"({"gold": 1, "shades": "mine"})");
        own.write(damaged, "neither picture nor mesh");
        World world({.contentFolders = {own.at(""), "content", "build/content"}, .usesThreads = false});
        World::Scope scope(world);
        auto& scenery = world.part<Scenery>();
        scenery.device();
        auto& hole = Node::create("Hole").add<HoleScenery>();
        hole.show("courses/whisper/hole-03");
        // Without a failure this runs for the full 120 frames, which gives a late one time to
        // appear.
        for (int i = 0; i < 120 && !hole.hasFailed(); ++i) world.frame();
        EXPECT_EQ(hole.hasFailed(), std::string_view(damaged).starts_with("meshes")) << damaged;
        // A hole that comes brings its golden day along; one that fails must leave the usual day
        // in place.
        EXPECT_EQ(hole.hasFailed(), scenery.hasUsualDay()) << damaged;
    }
}

TEST(HoleScenery, ComesWithTheHoleAndGoesWithIt) {
    World::Settings settings;
    settings.usesThreads = false;
    World world(settings);
    World::Scope scope(world);
    auto& scenery = world.part<Scenery>();
    scenery.device();
    Node& left = Node::create("Left at once");
    // This hole is left after 8 frames, perhaps before its picture has come. Were it to arrive
    // later, the count of two below would be wrong.
    left.add<HoleScenery>().show("courses/whisper/hole-03");
    for (int i = 0; i < 8; ++i) world.frame();
    left.destroy();
    Node* hole = &Blueprint::load(world, "Courses/whisper/Hole03")->instantiate();
    ASSERT_NE(hole->get<HoleScenery>(), nullptr);
    constexpr int mostFrames = 120;  // two seconds
    for (int i = 0; i < mostFrames && !hole->get<HoleScenery>()->picture(); ++i) world.frame();
    EXPECT_NE(hole->get<HoleScenery>()->picture(), nullptr);
    EXPECT_EQ(scenery.all().size(), 2u) << "the hole and its birds";
    hole->destroy();
    // The scenery is asked only after a frame has followed the destruction.
    world.frame();
    EXPECT_TRUE(scenery.all().empty());
}
