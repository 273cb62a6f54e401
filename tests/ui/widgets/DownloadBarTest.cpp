/*
 * Runs the download bar against a content server with two holes of one course and follows it from
 * lock to end. The lock, the analytics events and the flow that comes after all write into told,
 * so one comparison proves their order. Tests call downloadCoursesIfNeeded, then move the player
 * on until the promise settles or the bar is destroyed.
 */
#include "app/StandInFlow.h"
#include "assets/ContentServer.h"
#include "assets/CourseContent.h"
#include "core/AnalyticsServiceApi.h"
#include "engine/blueprint/Blueprint.h"
#include "ui/views/UIManager.h"
#include "ui/widgets/DownloadBarController.h"

using namespace Game;

namespace {

using Told = std::vector<std::string>;

struct Flow final : StandInFlow {
    Promise<> downloadInitialAssets() override { return told->push_back("goes on"), Promise<>::resolved(); }
    Told* told = nullptr;
};

struct Analytics final : AnalyticsServiceApi {
    explicit Analytics(Told& told) : told(told) {}
    void postGeneralEventWithDefaultUser(const std::string& name, const AnalyticsParameters& event) override {
        // Events with a course are kept as course and hole, such as lake 01; of the others just
        // dlc-failure is kept, so unrelated events cannot disturb the comparison.
        if (event.contains("COURSE"))
            told.push_back(event.at("COURSE").asText() + " " + event.at("HOLE").asText());
        else if (name == "dlc-failure")
            told.push_back(name);
    }
    Told& told;
};

struct DownloadBarTest : testing::Test {
    DownloadBarTest() {
        server.putHole("courses/lake_01_a", {{"meshes/courses/lake/hole-01.glb", std::string(5000, 'a')}});
        server.putHole("courses/lake_02_b", {{"meshes/courses/lake/hole-02.glb", std::string(5000, 'b')}});
        server.release(1);
        connectCourses(*player.assets);
        player.start();
        auto& locks = player.world.part<InputLocks>();
        locks.changed.subscribe(&others, [this, &locks] {
            const bool isLocked = locks.has(DownloadBarController::DOWNLOAD_BAR_LOCK);
            // Makes an entry for a flip of this lock alone: a change that leaves it as it was adds
            // nothing.
            if (std::exchange(wasLocked, isLocked) != isLocked) told.push_back(isLocked ? "locked" : "free");
        });
        others.add<Flow>().told = &told;
        others.add<ServiceLocator>().registerService<AnalyticsServiceApi>(std::make_shared<Analytics>(told));
    }
    // The player is given the server and the storage, so both have to be declared before it.
    ContentServer server;
    World storage;
    ContentPlayer player{server, storage.part<DataFolder>().at("")};
    Node& node = Node::create("bar");
    BarLook& look = node.add<BarLook>();
    DownloadBarController& bar = node.add<DownloadBarController>();
    Node& others = Node::create("others");
    Node& interface = Blueprint::load(player.world, "Common/Interface")->instantiate();
    Told told;
    bool isRequired = false, wasLocked = false;
    LogCapture log;
};

}

TEST_F(DownloadBarTest, BringsTheHolesThatWillBePlayed) {
    EXPECT_FALSE(node.isActive());
    // isRequired is set during the call, before the promise settles. The hole of built-in is not
    // on the server, and told names the two of lake alone.
    auto ready = bar.downloadCoursesIfNeeded({{"lake", 1}, {"lake", 2}, {"built-in", 1}}, isRequired);
    EXPECT_TRUE(isRequired && node.isActive());
    float filled = 0;
    ASSERT_TRUE(player.runUntil([&] {
        // The share may stand still between frames but must not go back.
        EXPECT_GE(look.share(), filled);
        filled = look.share();
        return !ready.isPending();
    }));
    EXPECT_TRUE(ready.isResolved());
    EXPECT_EQ(filled, 1);
    EXPECT_FALSE(node.isActive());
    // A transfer is reported once its bundle is there, the last one after the lock is off.
    EXPECT_EQ(told, (Told{"locked", "lake 01", "free", "lake 02", "goes on"}));
    // With the hole already there, the promise comes back resolved and isRequired is set to false.
    EXPECT_TRUE(bar.downloadCoursesIfNeeded({{"lake", 1}}, isRequired).isResolved());
    EXPECT_FALSE(isRequired);
}

TEST_F(DownloadBarTest, AScreenThatGoesMeanwhileLeavesNothingLocked) {
    bar.downloadCoursesIfNeeded({{"lake", 1}}, isRequired);
    player.world.frame();
    // The lock has to go with the bar; the flow does not go on, and the hole is not reported.
    node.destroy();
    player.world.frame();
    EXPECT_EQ(told, (Told{"locked", "free"}));
}

TEST_F(DownloadBarTest, AFailureIsToldAndNothingStaysLocked) {
    server.folder().remove("courses/lake_02_b");
    auto ready = bar.downloadCoursesIfNeeded({{"lake", 2}}, isRequired);
    ready.ifPossible();
    auto* popups = UIManager::instance()->getUILayer(LayerType::Popups);
    auto says = [&](std::string_view text) {
        return std::ranges::any_of(popups->node().findAllBelow<Label>(),
                                   [&](auto* each) { return each->text() == text; });
    };
    ASSERT_TRUE(player.runUntil([&] { return says("system.download-error"); }));
    EXPECT_TRUE(ready.isPending());
    // A condition that is never met just lets time pass; its result is of no interest.
    player.runUntil([] { return false; }, 60);
    popups->unloadAndHideAllViews();
    ASSERT_TRUE(player.runUntil([&] { return !ready.isPending(); }));
    EXPECT_EQ(ready.failure().message(), "Failed to download asset bundles");
    EXPECT_FALSE(node.isActive());
    // The hole is reported even though it failed, and the flow was not started, or told would end
    // with its entry.
    EXPECT_EQ(told, (Told{"locked", "dlc-failure", "free", "lake 02"}));
}
