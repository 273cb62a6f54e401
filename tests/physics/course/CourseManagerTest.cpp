/*
 * Loads holes of golf courses and checks that an aborted or replaced load leaves nothing behind
 * and that the next hole is complete. HeldAssets keeps the promise of each download, so a test
 * chooses when a load goes on or fails; SlowLinks starts such loads and runs the frames in which
 * they move on. Further tests load through Links directly and look at how names become paths.
 */
#include <gtest/gtest.h>

#include "Links.h"
#include "physics/ground/BoundaryManager.h"

namespace Game {

namespace {

// Content whose downloads the test ends, and a flag.
struct HeldAssets : CourseAssets {
    std::vector<Promise<>> downloads;
    // The kept promise and the returned one stand for the same download, so settling
    // downloads.at(i) continues the load that asked for it.
    Promise<> downloadBundlesForAssets(const std::vector<std::string>&) override { return downloads.emplace_back(); }
    Node* instantiateBlueprint(const std::string& path) override {
        if (path.ends_with("/Common/Flag")) return &Node::create("Flag");
        return CourseAssets::instantiateBlueprint(path);
    }
};

struct SlowLinks : Links {
    std::shared_ptr<HeldAssets> assets = std::make_shared<HeldAssets>();
    SlowLinks() { CourseParts::current().assets = assets; }

    // What the load answers, once it has.
    std::shared_ptr<std::optional<bool>> start(const std::string& course, int number) {
        GolfGameSettings::instance()->currentCourseAssetName = course;
        GolfGameSettings::instance()->currentHoleNumber = number;
        // Shared with the callback, which may run frames later; it stays empty until the load has
        // answered.
        auto answer = std::make_shared<std::optional<bool>>();
        courses().startRoutine(courses().loadHole([answer](bool isLoaded) { *answer = isLoaded; }));
        return answer;
    }
    void frames(int count) {
        for (int i = 0; i < count; ++i) world.frame();
    }
};

}

TEST(CourseManager, AnAbortedLoadAnswersAndTheNextHoleIsWhole) {
    SlowLinks links;
    auto first = links.start("heron", 1);
    // Refused at once, before any frame runs, and it asks for no download, which is why the later
    // load finds its own at index 1.
    auto refused = links.start("whisper", 2);
    EXPECT_EQ(*refused, false) << "one at a time";
    links.frames(2);
    EXPECT_EQ(*first, std::nullopt);
    links.assets->downloads.at(0).reject(DownloadAbortedException());
    links.frames(2);
    EXPECT_EQ(*first, false);
    EXPECT_FALSE(links.courses().isLoadingHole());

    bool wasAnnounced = false;
    eventBus().Subscribe<CourseManager::HoleLoadedEvent>(links.golfer.get(), [&](const auto&) { wasAnnounced = true; });
    auto second = links.start("whisper", 1);
    links.assets->downloads.at(1).resolve();
    links.frames(3);
    ASSERT_EQ(*second, true);
    EXPECT_TRUE(wasAnnounced);
    EXPECT_TRUE(links.courses().flag);
    Hole& hole = links.hole();
    EXPECT_EQ(hole.Pins.size(), 3u);
    EXPECT_EQ(links.world.part<CurrentHole>().pinPositions, hole.pinPositions());
    EXPECT_GT(links.world.part<Scenery>().atmosphere.sun.y, 0.2f);
    EXPECT_NEAR(glm::length(hole.GetNorth()), 1, 1e-4f);
    EXPECT_FALSE(hole.HoleBoundaryManager->IsOutOfBound(hole.Tees[0]->position()));
    EXPECT_TRUE(hole.HoleBoundaryManager->IsOutOfBound({3000, 0, 0}));
}

TEST(CourseManager, NothingOfTheLastHoleStaysAndItsEndHitsNoSearchOfTheNext) {
    Links links;
    ASSERT_TRUE(links.load("whisper", 4));
    EXPECT_FALSE(links.hole().HoleBoundaryManager->Hazards.empty());
    // Turns false once the old hole is destroyed, which is checked below.
    Ref<Hole> old = links.hole();
    const std::size_t colliders = links.world.findAll<ColliderComponent>().size();

    ASSERT_TRUE(links.load("heron", 1));
    BallSimConfig config = BallSimConfig::createDefault();
    links.golfer->ball->placeBallAtPosition(links.hole().Tees[2]->position());
    links.golfer->setUp(links.hole().Pins[0]->position());
    auto shot = SimulationManager::instance()->simulate(
        "test", config, links.golfer->shotSetupData, links.golfer->ball->position(), links.hole().Pins[0]->position());
    // Enough frames for the simulation to finish and for the old hole to be gone; both are checked
    // next.
    for (int i = 0; i < 5; ++i) links.world.frame();
    EXPECT_TRUE(shot->isSettled());
    EXPECT_FALSE(old);
    EXPECT_EQ(links.world.findAll<Hole>().size(), 1u);
    EXPECT_TRUE(links.hole().HoleBoundaryManager->Hazards.empty());
    // Four rocks come and two colliders go, so the count rises by exactly two only if nothing of
    // the old hole is left.
    EXPECT_EQ(links.world.findAll<ColliderComponent>().size(), colliders + 2)
        << "heron 1 has no water and no pavilion, but four rocks";

    // Cleanup must clear both the manager's own hole and the one the world offers in its
    // CurrentHole part.
    links.courses().cleanup();
    EXPECT_FALSE(links.courses().CurrentHole);
    EXPECT_FALSE(links.world.part<CurrentHole>().hole);
    EXPECT_FALSE(links.load("heron", 44)) << "no such hole";
}

TEST(CourseManager, PathsAndBuiltInHolesFollowTheirNames) {
    EXPECT_TRUE(CourseManager::bypassAssetBundlesForCourseHole("whisper", 3)) << "the first hole anybody plays";
    EXPECT_TRUE(CourseManager::bypassAssetBundlesForCourseHole("isper", 3)) << "contained in the entry";
    EXPECT_FALSE(CourseManager::bypassAssetBundlesForCourseHole("whisper", 13));
    EXPECT_FALSE(CourseManager::bypassAssetBundlesForCourseHole("Pines", 3));
    Links links;
    // The hole number gets two digits and the last index counts from 0, so 4 and 0 become
    // Hole04_01.
    EXPECT_EQ(CourseManager::constructCameraAnimatorPath("X", 4, 0), "Blueprints/Courses/X/FlyByAnimations/Hole04_01");
    EXPECT_EQ(LoadHoleManager::constructHolePath(true, "Forest", 7), "Blueprints/Courses/Forest/Hole07");
    GolfGameSettings::instance()->currentCourseAssetName = "mg_autumn";
    EXPECT_FALSE(links.courses().playingMiniGameCourse());
}

}
