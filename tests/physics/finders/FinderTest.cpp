/*
 * Runs the shot searches on a practice green and checks that they end, what they find and how long
 * they live. A search advances only while the world runs frames, so the tests start one, step the
 * world until it is done or a limit is reached, and then read the result. The arc and putt
 * searches are polled through isComplete, the others through a pending result that resolves or
 * fails. The simulations go through the one SimulationManager, which the last tests use to look at
 * running shots and to cancel them.
 */
#include <gtest/gtest.h>

#include "../course/PracticeGreen.h"
#include "engine/log/Log.h"
#include "physics/finders/DistanceShotFinders.h"
#include "physics/finders/PowerFinders.h"
#include "physics/finders/SinkShotFinder.h"
#include "physics/finders/StraightShotFinders.h"

namespace Game {

namespace {

// Counts the simulations that the searches start.
int framesUntil(World& world, const std::function<bool()>& isDone, int most = 3000) {
    // The condition is tested before each frame, so a search that is already done costs 0 frames.
    // At the limit the loop gives up quietly and returns most, so callers have to check the count
    // or the result themselves.
    int frames = 0;
    while (!isDone() && frames < most) world.frame(), ++frames;
    return frames;
}

}

TEST(SinkShotFinder, HolesPuttsOnASlope) {
    PracticeGreen green(2);
    struct Case {
        const char* name;
        float x, z;
    };
    for (const Case& putt : {Case{"uphill", 0, -15}, Case{"downhill", 0, 15}, Case{"across", 15, 0}}) {
        green.putBall(putt.x, putt.z);
        auto search = SimulationManager::instance()->findShotToSink(*green.golfer->shotSetupData, *green.golfer, 60s);
        const int simulations = framesUntil(green.world, [&] { return !search.isPending(); });
        EXPECT_LE(simulations, 52) << putt.name;
        const auto shot = green.wait(search);
        ASSERT_TRUE(shot) << putt.name;
        // Along the slope the putt must be holed. Across it the search may fail, but then with
        // NoSinkShotFoundException, and wait still hands over a shot.
        if (putt.x == 0) EXPECT_TRUE(search.isResolved()) << putt.name;
        if (search.isResolved())
            EXPECT_TRUE(shot->isSunk()) << putt.name;
        else
            EXPECT_TRUE(search.failure().as<NoSinkShotFoundException>()) << putt.name;
    }
}

// Uphill and across at once: the ball turns away before it comes to the cup.
TEST(SinkShotFinder, HolesPuttsUpASteepGreen) {
    constexpr float feet = 20;
    for (const float percent : {6, 7, 8})
        for (const float angle : {-60, -45, -30, 30, 45, 60}) {
            // The slope is given in degrees: 6 percent is about 3.4, 8 percent about 4.6.
            PracticeGreen green(std::atan(percent / 100) / degrees);
            // The angle is measured from straight below the cup, and the distance stays 20 feet.
            // At 30 degrees the ball lies at x = 10, z = -17.3. Up to 60 degrees either way, it
            // always has to climb.
            green.putBall(feet * std::sin(angle * degrees), -feet * std::cos(angle * degrees));
            auto search =
                SimulationManager::instance()->findShotToSink(*green.golfer->shotSetupData, *green.golfer, 60s);
            framesUntil(green.world, [&] { return !search.isPending(); });
            EXPECT_TRUE(search.isResolved()) << percent << " % at " << angle << " degrees";
        }
}

TEST(ArcFinder, EndsForEveryHeight) {
    LogCapture quiet;  // balls that never come up fall for ever, and say so
    PracticeGreen green;
    for (const auto& club : green.golfer->clubBag->clubs) {
        if (club->clubType == ClubType::Putter) continue;
        // The target stays only 30 ahead while it rises to 110, so the later ones are steeper than
        // a club can be expected to reach. The search must end for these too.
        for (float height = 0; height <= 110; height += 5) {
            auto search = SimulationManager::instance()->findArc(green.golfer->shotSetupData.get(), 0.1f, {0, 0, 0},
                                                                 {0, height, 30}, {0, 0, 0});
            search->SetClub(*club->clubPhysicsParams);
            // The limit lies above the 120 allowed below, so an endless search fails the check
            // instead of hanging the test.
            const int frames = framesUntil(
                green.world, [&] { return search->isComplete(); }, 200);
            EXPECT_LT(frames, 120) << enumText(club->clubType) << " " << height << " ft up";
            EXPECT_EQ(search->result, ShotFinderResult::Success);
        }
    }
}

TEST(ArcFinder, FindsTheDistanceAndSaysWhatIsOutOfReach) {
    PracticeGreen green;
    green.golfer->setUp({0, 0, 400});
    auto search = SimulationManager::instance()->findArc(green.golfer->shotSetupData.get(), 0.1f, {0, 0, 0},
                                                         {0, 0, 400}, {0, 0, 0});
    framesUntil(green.world, [&] { return search->isComplete(); });
    EXPECT_NEAR(search->resultPoint.z, 400, 0.5f);
    auto far = SimulationManager::instance()->findArc(green.golfer->shotSetupData.get(), 0.1f, {0, 0, 0}, {0, 0, 4000},
                                                      {0, 0, 0});
    framesUntil(green.world, [&] { return far->isComplete(); });
    // Out of reach still counts as Success: the search answers with full power and the point it
    // gets to. Whoever needs to know whether the target was reached must compare resultPoint with
    // it.
    EXPECT_EQ(far->result, ShotFinderResult::Success);
    EXPECT_EQ(far->resultPower, 1);
    EXPECT_LT(far->resultPoint.z, 2000);

    auto curved = SimulationManager::instance()->findSpinArc({0, 0, 0}, {0, 0, 500}, {0, 0, 0}, 0.1f, 0, 0.2f, 0);
    curved->SetClub(green.golfer->shotSetupData->clubParameters);
    framesUntil(green.world, [&] { return curved->isComplete(); });
    ASSERT_EQ(curved->Result(), SpinArcResult::Success);
    EXPECT_LT(glm::distance(curved->ResultPos(), Vec3(0, 0, 500)), 1);
    // The ball curves, so it can only come down at the target if it starts off to one side.
    EXPECT_NE(curved->ResultPushPull(), 0);
}

TEST(PuttFinder, StopsAtTheDistanceButNotInTheCup) {
    PracticeGreen green;
    auto putt = [&](const Vec3& target) {
        auto search = SimulationManager::instance()->findPutt(0.1f, {10, 0.1f, -30}, target, {0, 0, 0});
        // The search takes the putter's parameters from the bag, and they must be set before the
        // first frame runs.
        for (const auto& club : green.golfer->clubBag->clubs)
            if (club->clubType == ClubType::Putter) search->SetClub(*club->clubPhysicsParams);
        framesUntil(green.world, [&] { return search->isComplete(); });
        return search;
    };
    // 25 to roll here and 330 in the next line. Unlike the arc search, this one reports Fail when
    // the target is too far.
    EXPECT_EQ(putt({10, 0.1f, -5})->result, ShotFinderResult::Success);
    EXPECT_EQ(putt({10, 0.1f, 300})->result, ShotFinderResult::Fail) << "further than any putt rolls";
}

TEST(Searches, EveryOneEndsForEveryTarget) {
    PracticeGreen green;
    auto& searches = *SimulationManager::instance();
    SampleGolfer& golfer = *green.golfer;
    const ShotContext context(ShotContext::AiRules::NONE, {}, 0, 0, nullptr, 4, -1, -1);
    // Seen from the ball at height 20: a point 80 above it, one far out of reach, the origin, and
    // one deep below the ground.
    for (const Vec3& target : {Vec3(0, 100, 230), Vec3(0, 0, 9000), Vec3(0, 0, 0), Vec3(40, -200, 200)}) {
        golfer.ball->placeBallAtPosition({0, 20, 200});
        golfer.setUp(target);
        // All nine are started before the first is waited for, so they share the golfer and the
        // manager while they run.
        std::vector<std::pair<const char*, ShotFinder::Result>> all{
            {"sink", searches.findShotToSink(context, golfer, *golfer.ball, 2s)},
            {"power", searches.findShotPower(golfer.shotSetupData, golfer, *golfer.ball, target, 2s)},
            {"target", searches.findTargetShot(golfer.shotSetupData, golfer, *golfer.ball, 2s, false)},
            {"distance", searches.findDistanceShot(context, golfer, 2s, 20)},
            {"medium distance", searches.findMediumDistanceShot(context, golfer, 2s, 20)},
            {"donut", searches.findDonutShot(context, golfer, 2s, 5, 20)},
            {"full power", searches.findFullPowerShot(context, golfer, 2s, 20)},
            {"full power with spin", searches.findFullPowerShotWithSpin(context, golfer, 2s, 20)},
            {"farthest", std::make_shared<FarthestShotFinder>(golfer, Duration(2s), std::nullopt)->execute()}};
        for (auto& [name, search] : all) {
            // Even for a target that cannot be reached, each search must hand over some shot.
            EXPECT_TRUE(green.wait(search, 900))
                << name << " towards " << target.x << " " << target.y << " " << target.z;
            EXPECT_FALSE(search.isPending()) << name;
        }
    }
}

TEST(ClusterShotFinder, EachTargetBeginsAfresh) {
    PracticeGreen green;
    green.golfer->ball->placeBallAtPosition({0, 20, 500});
    green.golfer->setUp({0, 0, 0});
    ShotContext context(ShotContext::AiRules::NONE, {}, 0, 0, nullptr, 5, -1, -1);
    context.par = 5;  // a golfer who wants par works through all targets
    auto setup =
        std::make_shared<DistanceShotFinderSetup>(context, *green.golfer, green.golfer->ball, Duration(60s), 8.0f);
    auto finder = std::make_shared<DistanceShotFinder>(setup);
    auto search = finder->execute();
    ASSERT_EQ(finder->targets.size(), 4u) << "a small ring has fewer targets";
    int number = -1;
    while (search.isPending()) {
        // One simulation at a time, which also makes index 0 below the shot that this finder is
        // trying.
        ASSERT_EQ(SimulationManager::instance()->registeredSimulations().size(), 1u);
        const auto shot = SimulationManager::instance()->registeredSimulations()[0]->shotSetupData;
        // Starting from -1, the first target counts as a change as well. Only the first shot at
        // each target is checked: power and aim must not carry over what was learned on the target
        // before.
        if (finder->currentTargetNum != number) {
            number = finder->currentTargetNum;
            EXPECT_EQ(shot->playerParameters.power, ClusterShotFinder::FIRST_POWER);
            const auto& aimed = static_cast<const ShotDefault&>(*shot->shot);
            EXPECT_EQ(aimed.Target, finder->targets[std::size_t(number)]) << "straight at it";
        }
        green.world.frame();
    }
    // The last index of four: the search did not stop early.
    EXPECT_EQ(number, 3);
}

TEST(ShotFinder, IsHeldByItsSimulationAlone) {
    PracticeGreen green(2);
    green.putBall(15, 0);
    // The only strong pointer here ends with the call. The caller keeps the pending result and a
    // weak pointer, so whatever holds the finder afterwards is on the side of the simulation.
    auto start = [&](std::weak_ptr<SinkShotFinder>& watched) {
        auto finder = std::make_shared<SinkShotFinder>(*green.golfer->shotSetupData, *green.golfer, Duration(60s));
        watched = finder;
        return finder->execute();
    };
    std::weak_ptr<SinkShotFinder> cancelled, finished;
    auto search = start(cancelled);
    green.world.frame();
    EXPECT_FALSE(cancelled.expired());
    // Cancelling drops the simulation and the finder with it, but the result is never settled.
    // Code that waits for it without a limit would wait for ever.
    SimulationManager::instance()->cancelAll();
    EXPECT_TRUE(cancelled.expired());
    EXPECT_TRUE(search.isPending()) << "a cancelled search never answers";

    auto result = green.wait(start(finished));
    EXPECT_TRUE(result);
    EXPECT_TRUE(finished.expired()) << "though the result is still there";
}

TEST(ShotFinder, DescribesItsSetUpAndTrustsThePutter) {
    PracticeGreen green;
    ShotFinderSetup setup(ShotContext(), *green.golfer, green.golfer->ball, Duration(1500ms));
    EXPECT_TRUE(setup.ToString().ends_with("(ball=)(maxTimeAllowed=1.50s)(isAllowedToSink=False)"));
    // The location is left out of the text until it is set, as the check above shows.
    setup.ballLocationToUse = ShotFinderLocation::FIRST_BOUNCE_POSITION;
    EXPECT_TRUE(setup.ToString().ends_with("(ballLocationToUse=FIRST_BOUNCE_POSITION)"));
    EXPECT_EQ(SinkShotFinder(*green.golfer->shotSetupData, *green.golfer, 1s).maxPuttingDistanceFeet, 99);
    // The putter sets the limit of 99. With no putter in the bag the finder falls back to 50.
    std::erase_if(green.golfer->clubBag->clubs, [](const auto& club) { return club->clubType == ClubType::Putter; });
    EXPECT_EQ(SinkShotFinder(*green.golfer->shotSetupData, *green.golfer, 1s).maxPuttingDistanceFeet, 50);
    // A terrain without a score throws instead of counting as 0.
    EXPECT_THROW(ShotFinder::getTerrainScore(TerrainType::MGGreen), std::out_of_range);
}

}
