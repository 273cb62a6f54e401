/*
 * Checks the texts that describe distances, results and lies. The first test compares bare
 * translation keys, the second puts the real language files into the real result view and looks
 * for labels that are cut off, and the third moves through the lies of a ball by setting its
 * terrain and results by hand. No shot is played in any of them.
 */
#include "models/HoleResult.h"
#include "play/ui/GolfTextUtil.h"

#include <gtest/gtest.h>

#include "core/text/Translation.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/describe/Json.h"
#include "engine/device/Device.h"
#include "engine/files/Content.h"
#include "engine/interface/Label.h"
#include "play/PlayedHole.h"
#include "ui/localization/Languages.h"

namespace Game {

TEST(GolfTextUtil, DistancesTakeTheUnitThatSuitsThem) {
    World world;
    World::Scope scope(world);
    using Text = GolfTextUtil;
    // Distances come in as feet. Half a foot is given as 6 inches and 2 feet stay feet, while 3
    // feet become one yard if yards are asked for. Putting stays with feet even then.
    EXPECT_EQ(Text::getFormattedDistance(0.5f, false), "6.0 game.distance.inches");
    EXPECT_EQ(Text::getFormattedDistance(2, false), "2.0 game.distance.ft");
    EXPECT_EQ(Text::getFormattedDistance(3, true), "1.0 game.distance.yds");
    EXPECT_EQ(Text::getPuttingFormattedDistance(60, true), "60 game.distance.ft");
    // Close results always read as different.
    EXPECT_EQ(Text::getFormattedDistance(30, Text::swingDisplayMode, 30.012f), "10.000 game.distance.yards");
    // The third argument is the distance to be told apart. 30 and 30.012 feet differ by 0.004
    // yards, so three decimals are enough above; equal distances never differ, and it stops at
    // five.
    EXPECT_EQ(Text::getFormattedDistance(30, Text::swingDisplayMode, 30), "10.00000 game.distance.yards");
    EXPECT_EQ(Text::getHoleResultLocalizationString(HoleResult::DoubleBogey), "hole.result.over 2");
    // The bare Over does not say by how many strokes, so there is no text for it.
    EXPECT_EQ(Text::getHoleResultText(HoleResult::Over), "");
}

// Each result stands in large letters on the green, whatever the language and the shape of the window.
TEST(GolfTextUtil, EachResultOfAHoleHasRoom) {
    struct Window final : Device {
        Window(int width, int height) { form.width = width, form.height = height; }
        Screen form;
        Screen screen() const override { return form; }
    };
    // Covers results from four under par to ten over it.
    constexpr int par = 5, mostStrokes = 15;
    for (const Language& language : allLanguages())
        for (auto [width, height] : {std::pair(1080, 1920), {1536, 2048}, {1920, 1080}}) {
            // A new world for each language and window, so the view is laid out for that size from
            // the start.
            World world({.device = std::make_shared<Window>(width, height)});
            World::Scope scope(world);
            const auto texts = readJson<std::map<std::string, std::string>>(
                *world.part<Content>().read("Data/Localization/" + language.code + ".lang"));
            world.part<Translation>().translate = [&](std::string_view file, std::string_view key,
                                                      const Replacements& values) {
                // A key that the language file lacks makes at() throw, which fails the test
                // instead of measuring a wrong text.
                std::string text = texts.at(std::string(file) + "." + std::string(key));
                // Replaces the first {name} in the text; the 2 added to the length stands for the
                // braces.
                for (auto& [name, value] : values)
                    if (const auto at = text.find("{" + name + "}"); at != text.npos)
                        text.replace(at, name.size() + 2, value);
                return text;
            };
            Node& interface = Blueprint::load(world, "Common/Interface")->instantiate();
            const Node& shown = Blueprint::load(world, "Kit/HoleResult")->instantiate(interface.child("levels/Screen"));
            const auto labels = shown.findAllBelow<Label>();
            for (int strokes = 1; strokes <= mostStrokes; ++strokes)
                for (auto& [name, text] : {std::pair("result", GolfTextUtil::getScoreText(strokes, par)),
                                           {"strokes", GolfTextUtil::getStrokesText(strokes, par)}}) {
                    // The view must have a label of each of the two names, as the result of the
                    // search is used directly.
                    Label& label = **std::ranges::find(labels, name, [](Label* each) { return each->node().name(); });
                    label.setText(text);
                    // The new text has to pass through the layout before isCut can tell anything
                    // about it.
                    for (int i = 0; i < 2; ++i) world.frame();
                    EXPECT_FALSE(label.isCut()) << language.code << " " << width << "x" << height << ": " << text;
                }
        }
}

TEST(GolfTextUtil, TellsWhereTheBallLies) {
    PlayedHole game;
    ASSERT_TRUE(game.load("whisper", 1));
    game.teeUp();
    Ball& ball = *game.player->ball;
    // Without a played shot the ball has to be given the player's setup here.
    ball.shotSetupData = game.player->shotSetupData;
    auto& results = *ball.shotResultsData;
    results.startPosition = ball.position();
    struct Case {
        TerrainType lie;
        int shot;
        const char* key;
    };
    // The number of the shot matters as well as the ground. The fairway earns its special message
    // with the first shot, the green with the second, and on concrete nothing is said.
    for (const Case& c : {Case{TerrainType::RoughDeep, 1, "message.in-rough"},
                          {TerrainType::Bunker, 2, "message.in-sand"},
                          {TerrainType::Green, 1, "message.on-green"},
                          {TerrainType::Green, 2, "message.green-in-reg"},
                          {TerrainType::Fairway, 1, "message.fairway-in-reg"},
                          {TerrainType::Fairway, 2, "message.on-fairway"},
                          {TerrainType::Fringe, 2, "message.on-fringe"},
                          {TerrainType::Concrete, 2, ""}}) {
        ball.setCurrentTerrainUnderBall(c.lie);
        EXPECT_EQ(GolfTextUtil::getLieLocalizationString(ball, HoleResult::Eagle, c.shot, false), c.key)
            << enumText(c.lie);
    }
    // Index 0 is already a hazard; -1 means none, and it is set back below so that the water does
    // not hide the next case.
    results.inHazardIndex = 0;
    EXPECT_EQ(GolfTextUtil::getLieLocalizationString(ball, HoleResult::Par, 2, false), "message.in-water");
    results.inHazardIndex = -1, results.isOutOfBound = true;
    EXPECT_EQ(GolfTextUtil::getLieLocalizationString(ball, HoleResult::Par, 2, false), "message.out-of-bounds");
    EXPECT_TRUE(GolfTextUtil::isBadTeeShot(ball, 1));
    // The last argument marks a tie-breaker, where the same lie gets no message.
    EXPECT_EQ(GolfTextUtil::getLieLocalizationString(ball, HoleResult::Par, 2, true), "") << "in a tie-breaker";
    results.isBallInCup = true;
    // The ball is still marked as out of bounds, but being in the cup goes first, and then the
    // result is told even in a tie-breaker.
    EXPECT_EQ(GolfTextUtil::getLieText(ball, HoleResult::Par, 2, true), "game.hole.result.par");
}

}
