/*
 * Checks the golfer's tests as data, without playing them. They must describe themselves in one
 * line, draw their random values anew unless locked, and be repeated as their policy says. They
 * must also come back from a file unchanged, or be refused with the place of the mistake when the
 * file is damaged. The fixture supplies a world and a sample hole.
 */
#include <gtest/gtest.h>

#include <regex>

#include "AllKindsOfTests.h"
#include "engine/files/Folder.h"

using namespace Game;

namespace {

struct GameTests : testing::Test {
    World world;
    // Declared after the world, so it is destroyed before the world is.
    World::Scope scope{world};
    static CourseTestInfo hole(PinType pin = PinType::pin2, DisplayTeeType tee = DisplayTeeType::Back) {
        return {"heron", "", 4, pin, tee, 4, std::make_shared<NoWindParameters>()};
    }
};

}

TEST_F(GameTests, DescribeThemselvesInALine) {
    const std::string course =
        "(CourseTestInfo:heron,hole=4,pin=pin2,tee=Back,par=4)(wind=(fixed wind=" + Wind().ToString() + "))";
    const auto once = std::make_shared<PlayOnce>(false);
    // The range comes from the par: 4 less 1 is 3, and 4 plus 2 is 6.
    EXPECT_EQ(RandomStrokePlayTest(hole(), once, 1, 2, false).ToString(),
              "RandomStrokePlayTest:" + course +
                  "(playUntil=GolfGame.GameModes.GameTest.PlayOnce)(par range = 3..6(locked=False))");
    EXPECT_EQ(RandomAroundSingleShotLocationTest(hole(), nullptr, {1, 2, 3}, Vec3(0), 4.5f, true).ToString(),
              "RandomAroundSingleShotLocationTest:" + course +
                  "(playUntil=)(ballStartLocation=(1.000,2.000,3.000))(maxDistanceFromPoint=4.50)(isLocked=True)");
    EXPECT_EQ(RandomTieBreakerTest(hole(), nullptr, {2, 3}, {8, 9}, false).ToString(),
              "RandomTieBreakerTest:" + course + "(playUntil=)(minDist=2.00..3.00,maxDist=8.00..9.00,isLocked=False)");
    EXPECT_EQ(RandomWindParameters(1, 2.5f, true).ToString(), "(random wind=1.00..2.50 (locked)");
}

TEST_F(GameTests, DrawAnewUnlessTheyAreLocked) {
    for (const bool isLocked : {false, true}) {
        SCOPED_TRACE(isLocked);
        // Both are left open, so `handleInit` has to choose a real pin and tee.
        CourseTestInfo anywhere = hole(PinType::random, DisplayTeeType::Mixed);
        anywhere.isLocked = isLocked;
        RandomStrokePlayTest strokes(anywhere, nullptr, 1, 2, isLocked);
        RandomTieBreakerTest tie(anywhere, nullptr, {2, 3}, {8, 9}, isLocked);
        RandomAroundSingleShotLocationTest around(anywhere, nullptr, {100, 20, 50}, Vec3(0), 10, isLocked);
        RandomWindParameters wind(1, 5, isLocked);
        std::set<int> pins, tees, wanted;
        std::set<float> distances, places, winds;
        for (int i = 0; i < 100; ++i) {
            // Called a hundred times on the same objects: an unlocked test draws each time, a
            // locked one keeps its first draw.
            for (GameTest* test : std::initializer_list<GameTest*>{&strokes, &tie, &around}) test->handleInit();
            EXPECT_NE(strokes.courseTestInfo.pinType(), PinType::random);
            pins.insert(int(strokes.courseTestInfo.pinType())), tees.insert(int(strokes.courseTestInfo.teeType()));
            wanted.insert(strokes.getDesiredStrokes());
            distances.insert(tie.getMinDistance());
            places.insert(around.getLocation().x);
            // The thousandth allows for rounding; the limit itself is 10.
            EXPECT_LE(glm::distance(around.getLocation(), Vec3(100, 20, 50)), 10.001f);
            // Places are drawn sideways only, the height stays that of the point.
            EXPECT_EQ(around.getLocation().y, 20);
            // The wind is drawn by the call itself and needs no `handleInit`.
            const Wind blows = wind.getWind();
            winds.insert(blows.angle);
            EXPECT_TRUE(blows.speed >= 1 && blows.speed <= 5);
        }
        EXPECT_EQ(pins.size(), isLocked ? 1u : 3u);
        EXPECT_EQ(tees.size(), isLocked ? 1u : 3u);
        // Unlocked, the strokes reach all four of 3, 4, 5 and 6.
        EXPECT_EQ(wanted.size(), isLocked ? 1u : 4u);
        EXPECT_TRUE(*wanted.begin() >= 3 && *wanted.rbegin() <= 6);
        // These are fractions, so it can only be said whether there was more than one value.
        for (auto* drawn : {&distances, &places, &winds}) EXPECT_EQ(drawn->size() > 1, !isLocked);
    }
}

// How often a test is played when each run, or every third one, goes wrong.
TEST_F(GameTests, AreRepeatedAsTheirPolicySays) {
    // Counts the runs until the policy stops, at most 20, so 20 below stands for a policy that
    // would go on. An `errorEach` of 0 means no errors and also keeps the remainder from dividing
    // by zero.
    auto runs = [](PlayUntil&& policy, int errorEach) {
        constexpr int most = 20;
        int count = 0;
        while (count < most && policy.shouldContinuePlaying() && policy.shouldRepeatTest())
            ++count, policy.handleTestComplete(true, errorEach && count % errorEach == 0);
        return count;
    };
    EXPECT_EQ(runs(PlayOnce(false), 0), 1);
    EXPECT_EQ(runs(PlayRepeat(false, 5), 3), 5);
    // With true the policy ends at the first error, which is run 3; with false it plays all five
    // in spite of it.
    EXPECT_EQ(runs(PlayRepeat(true, 5), 3), 3);
    EXPECT_EQ(runs(PlayForever(false), 3), 20);
    EXPECT_EQ(runs(PlayForever(true), 3), 3);
    // This policy goes on until something goes wrong, so without errors it reaches the limit.
    EXPECT_EQ(runs(PlayFail(), 0), 20);
    EXPECT_EQ(runs(PlayFail(), 3), 3);
}

TEST_F(GameTests, ComeBackFromTheirFileAsTheyWere) {
    const auto tests = allKindsOfTests();
    GameTestCreator::saveTestsToFile("all.json", tests);
    const auto path = GameTestCreator::pathToFileDirectory() / "all.json";
    const auto loaded = GameTestCreator::loadTestFromFile(path);
    ASSERT_EQ(loaded.size(), tests.size());
    for (std::size_t i = 0; i < tests.size(); ++i) {
        EXPECT_STREQ(loaded[i]->kind(), tests[i]->kind());
        // Compares the types of the objects, not of the pointers, so each test needs a wind here.
        EXPECT_EQ(typeid(*loaded[i]->courseTestInfo.windParameters), typeid(*tests[i]->courseTestInfo.windParameters));
        EXPECT_EQ(bool(loaded[i]->playUntilCondition), bool(tests[i]->playUntilCondition));
    }
    GameTestCreator::saveTestsToFile("again.json", loaded);
    const Folder folder(GameTestCreator::pathToFileDirectory());
    // The loop above compares only kinds; equal text shows that the values survived too.
    EXPECT_EQ(folder.read("again.json"), folder.read("all.json"));
    EXPECT_THROW(GameTestCreator::loadTestFromFile(folder.at("none.json")), FileError);
    // A name that leads out of the folder is refused.
    EXPECT_THROW(GameTestCreator::saveTestsToFile("../out.json", tests), std::invalid_argument);
}

// Whatever letter of the file goes missing or becomes another one: either the file is refused with a message that says
// where, or it holds just as many tests, which differ in a value.
TEST_F(GameTests, AreRefusedWhenTheirFileIsDamaged) {
    const std::string whole = GameTestCreator::getTestListJson(allKindsOfTests());
    const std::size_t count = allKindsOfTests().size();
    // Gives the message of the refusal, or nothing if the text was read with the full count. Only
    // JsonError is caught; any other exception fails the test.
    auto mistakeIn = [&](const std::string& text) -> std::string {
        try {
            const auto read = GameTestCreator::readTestList(text);
            return read.size() == count ? "" : "lost a test in silence";
        } catch (const JsonError& mistake) {
            return mistake.what();
        }
    };
    const std::regex saysWhere("(line \\d+, column \\d+|test \\d+).*: .+");
    int refused = 0;
    // Every third position, to save time. Each gives three texts: cut off there, one letter
    // missing, one letter replaced.
    for (std::size_t i = 0; i < whole.size(); i += 3) {
        std::string missing = whole, other = whole;
        missing.erase(i, 1);
        // A "#" is replaced by "~", so the text differs in every case.
        other[i] = whole[i] == '#' ? '~' : '#';
        for (const std::string& text : {whole.substr(0, i), missing, other}) {
            const std::string mistake = mistakeIn(text);
            refused += !mistake.empty();
            if (!mistake.empty()) ASSERT_TRUE(std::regex_match(mistake, saysWhere)) << mistake << "\n" << text;
        }
    }
    // More than five of six texts must be refused. For 3000 letters there are 1000 positions and
    // 3000 texts, and the count must exceed 2500.
    EXPECT_GT(refused, int(whole.size() / 3 * 5 / 2));
    auto changed = [&](const std::string& from, const std::string& to) {
        std::string text = whole;
        // Only the first occurrence changes, hence "test 1" in the messages. If `from` is not in
        // the text, `replace` throws.
        return mistakeIn(text.replace(text.find(from), from.size(), to));
    };
    EXPECT_EQ(changed("\"pin3\"", "\"pin9\""), "test 1: course.pinType cannot be \"pin9\"");
    EXPECT_EQ(changed("\"par\":", "\"bar\":"), "test 1: course.bar is unknown");
    EXPECT_EQ(mistakeIn("{}"), "this is no list of tests");
}
