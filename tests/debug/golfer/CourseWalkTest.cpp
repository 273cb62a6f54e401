/*
 * Lets the computer golfer play lists of tests in a world without a window and reads the report it
 * leaves. `Walk` opens the mode with a list and a seed, runs it to its end and takes the report
 * before leaving. On this rest checks of what the golfer can reach, of repeatable results, of
 * holes that fail to load, and of what stays in memory or goes on searching after a hole or an
 * early exit.
 */
#include <gtest/gtest.h>

#include "../../LeftBehind.h"
#include "../../Switches.h"
#include "../../physics/course/AllHoles.h"
#include "../../play/PracticeRound.h"
#include "AllKindsOfTests.h"
#include "debug/golfer/TestAIPlayerGameModeController.h"
#include "features/equipment/InventoryServiceApi.h"

// The computer golfer's tests without a window. COURSE_WALK="heron 4" ./test CourseWalk plays a hole from every tee to
// every pin, "all" every hole, and prints a table and what is wrong with them.
using namespace Game;

namespace {

struct Walk : PracticeRound {
    // Null while another mode or none is running, which `EndsAtAnyMoment` uses to see that the
    // mode is gone.
    TestAIPlayerGameModeController* mode() {
        return dynamic_cast<TestAIPlayerGameModeController*>(GameModeManager::getCurrentGameMode());
    }
    bool begin(GameTestCreator::Tests tests, std::uint64_t seed = 1) {
        const auto opened = loadWindow(testAIPlayerGameMode, {std::move(tests), seed});
        runUntil([&] { return !opened.isPending(); });
        // Only after the window has opened is there a mode to set this on. Watching costs time, so
        // it is off unless a test turns it on again.
        if (opened.isResolved()) mode()->isWatched = false;
        return opened.isResolved();
    }
    GameTestReport play(const GameTestCreator::Tests& tests, std::uint64_t seed = 1) {
        if (!begin(tests, seed)) {
            // The empty report that follows also fails the callers' checks of the row count.
            ADD_FAILURE() << "the mode does not open";
            return {};
        }
        const double longestTest = 3 * 60;
        // Three minutes for each test, so a list of two may take 360 seconds before it counts as
        // stuck.
        EXPECT_TRUE(runUntil([&] { return mode()->isOver(); }, longestTest * double(tests.size())));
        // A copy, taken while the mode still exists; `leave` ends it.
        const GameTestReport report = mode()->report();
        leave();
        run(1);
        return report;
    }
};

int errorsOf(const GameTestReport& report) {
    return int(std::ranges::count(report.rows(), GameTestReport::Result::Error, &GameTestReport::Row::result));
}

// "heron 4", or "all".
GameTestCreator::Tests testsOf(std::string_view wish) {
    if (wish != "all") return GameTestCreator::createHoleTests(wish);
    // The holes name their course again and again; the set keeps each course once and in a fixed
    // order.
    std::set<std::string> courses;
    for (const auto& hole : allHoles) courses.insert(hole.course);
    return GameTestCreator::createCourseWalkTests({courses.begin(), courses.end()});
}

}

TEST(CourseWalk, SaysWhichPinsNobodyReaches) {
    const char* wish = switches::courseWalk.text();
    Walk walk;
    auto tests = testsOf(wish ? wish : "whisper 3");
    // Each hole yields twelve tests, so any other count means that the wish was not fully turned
    // into tests.
    ASSERT_EQ(tests.size() % 12, 0u);
    if (!wish) tests = {tests[0], tests[7], tests[10]};  // each tee
    const GameTestReport report = walk.play(tests);
    EXPECT_EQ(report.rows().size(), tests.size());
    for (const std::string& fault : report.faults()) ADD_FAILURE() << fault;
}

// With nothing but a putter, twelve strokes do not lead over 1500 feet.
TEST(CourseWalk, FindsAPinThatIsOutOfReach) {
    Walk walk;
    // Changed before the walk begins, so the golfer starts with this bag.
    walk.player->user->inventory->bags[0].selectedClubIds = {"putter_1"};
    const GameTestReport report = walk.play({GameTestCreator::createHoleTests("heron 4")[0]});
    ASSERT_EQ(report.rows().size(), 1u);
    EXPECT_EQ(report.rows()[0].result, GameTestReport::Result::Missed);
    EXPECT_EQ(report.faults(), std::vector<std::string>{"heron 4: nobody reaches pin1 from Front"});
}

TEST(CourseWalk, NothingStaysOfAHole) {
    Walk walk;
    // This is an initializer list, which `insert` takes as it is: six rounds of two holes make
    // twelve tests.
    const auto pair = {GameTestCreator::createHoleTests("whisper 3")[0],
                       GameTestCreator::createHoleTests("heron 3")[0]};
    GameTestCreator::Tests tests;
    constexpr std::size_t rounds = 6;
    for (std::size_t i = 0; i < rounds; ++i) tests.insert(tests.end(), pair);
    ASSERT_TRUE(walk.begin(tests));
    std::vector<std::int64_t> bytes, nodes;
    for (std::size_t round = 1; round <= rounds; ++round) {
        // Waits for both holes of the round, so each measurement is taken at the same point: after
        // 2 rows, 4 rows and so on up to 12.
        ASSERT_TRUE(walk.runUntil([&] { return walk.mode()->report().rows().size() == 2 * round; }, 600));
        bytes.push_back(bytesOfHeap());
        nodes.push_back(countNodes(walk.world.roots()));
    }
    constexpr std::int64_t noise = 200000;  // bytes; if only a part of each hole stayed, it would be five times as much
    // Compared with the second round, not the first, so that what is loaded once and kept does not
    // count. Four rounds lie between the two.
    EXPECT_LT(bytes.back() - bytes[1], noise);
    EXPECT_EQ(nodes.back(), nodes[1]);
}

TEST(CourseWalk, TheSameSeedGivesTheSameTable) {
    std::string tables[3];
    for (int i = 0; i < 3; ++i) {
        // A new walk for each table: the first two share seed 1, though the second has played
        // another test before, and the third has seed 2.
        Walk walk;
        const auto tests = GameTestCreator::createHoleTests("whisper 3");
        if (i == 1) walk.play({tests[0]}, 5);  // what was played before makes no difference
        tables[i] = walk.play({tests[3], tests[11]}, i == 2 ? 2 : 1).table();
    }
    EXPECT_EQ(tables[0], tables[1]);
    EXPECT_NE(tables[0], tables[2]);
}

TEST(CourseWalk, PlaysEachKindOfTestAndPutsTheBallWhereItWasDrawn) {
    Walk walk;
    // Written to JSON and read back first, so the walk plays tests as a file would give them, each
    // with objects of its own.
    const auto tests = GameTestCreator::readTestList(GameTestCreator::getTestListJson(allKindsOfTests()));
    const GameTestReport report = walk.play(tests);
    EXPECT_EQ(report.rows().size(), tests.size());
    EXPECT_EQ(errorsOf(report), 0) << report.table();
    for (const auto& row : report.rows()) EXPECT_FALSE(row.needed.empty());
}

TEST(CourseWalk, GoesOnAfterAHoleThatDoesNotLoad) {
    Walk walk;
    auto lost = std::make_shared<FixedStrokePlayTest>(
        CourseTestInfo("heron", "", 77, PinType::pin1, DisplayTeeType::Front, 3, nullptr), nullptr, 3);
    auto found = std::make_shared<FixedStrokePlayTest>(
        CourseTestInfo("whisper", "", 3, PinType::pin1, DisplayTeeType::Front, 3, nullptr), nullptr, 3);
    // The missing hole stands before and after the good one, so going on is tested as well as
    // ending on an error.
    const GameTestReport report = walk.play({lost, found, lost});
    ASSERT_EQ(report.rows().size(), 3u);
    EXPECT_EQ(errorsOf(report), 2);
    EXPECT_EQ(report.rows()[1].needed, "3");
    // Two rows are errors, but the same fault is listed once.
    EXPECT_EQ(report.faults(), std::vector<std::string>{"heron 77, Front to pin1: the hole does not load"});
}

// A player who leaves while the golfer thinks, or while a hole is on its way, leaves nothing behind that searches on.
TEST(CourseWalk, EndsAtAnyMoment) {
    for (const double seconds : {0.0, 0.1, 1.0, 3.0}) {
        Walk walk;
        auto tests = GameTestCreator::createHoleTests("whisper 3");
        // A second hole right after the first test, so that leaving can also fall into the change
        // of holes.
        tests.insert(tests.begin() + 1, GameTestCreator::createHoleTests("whisper 1").front());
        ASSERT_TRUE(walk.begin(tests));
        walk.run(seconds);
        walk.leave();
        // Gives what was running a second to stop before the lists are looked at.
        walk.run(1);
        EXPECT_TRUE(SimulationManager::instance()->registeredSimulations().empty());
        EXPECT_TRUE(SimulationManager::instance()->registeredIterables().empty());
        EXPECT_FALSE(walk.mode());
    }
}

// The golfer keeps the ball while playing, and has the new one in the next test.
TEST(CourseWalk, ANewBallWaitsForTheNextTest) {
    Walk walk;
    auto& inventory = *walk.player->user->inventory;
    const std::string other = "dewdrop";
    inventory.balls[other] = std::make_shared<InventoryBall>();
    inventory.balls[other]->ballId = other, inventory.balls[other]->quantity = 5;
    ASSERT_TRUE(walk.begin(GameTestCreator::createHoleTests("whisper 3")));
    walk.mode()->isWatched = true;  // which takes its time
    walk.run(0.2);
    auto held = [&] { return walk.mode()->getGolfer()->inventoryBall->ballId; };
    // The choice is made in both places, in the bag and by the event, as the running test must
    // withstand both.
    inventory.bags[0].selectedBallId = other;
    InventoryBallSelectedEvent chosen;
    chosen.inventoryBall = inventory.balls[other];
    Published<InventoryBallSelectedEvent> picks;
    picks.publish(chosen);
    walk.run(0.2);
    // The check below means something only while the first test still runs.
    ASSERT_TRUE(walk.mode()->report().rows().empty());
    EXPECT_EQ(held(), "basic");
    ASSERT_TRUE(walk.runUntil([&] { return walk.mode()->report().rows().size() == 1; }));
    walk.run(0.2);
    EXPECT_EQ(held(), other);
}
