#include "assets/ContentServer.h"
#include "assets/CourseContent.h"
#include "ui/widgets/DownloadBarController.h"

using namespace Game;

namespace {

struct DownloadBarTest : testing::Test {
    DownloadBarTest() {
        server.putHole("courses/lake_01_a", {{"meshes/courses/lake/hole-01.glb", std::string(5000, 'a')}});
        server.putHole("courses/lake_02_b", {{"meshes/courses/lake/hole-02.glb", std::string(5000, 'b')}});
        server.release(1);
        connectCourses(*player.assets);
        player.start();
        auto& parts = player.world.part<DownloadBarParts>();
        parts.addInputLock = [this](const std::string& key) { told.push_back("lock " + key); };
        parts.removeInputLock = [this](const std::string& key) { told.push_back("unlock " + key); };
        parts.downloadInitialAssets = [this] { told.push_back("goes on"); };
        parts.alert = [this](const std::string&, const std::string& text) {
            return told.push_back(text), Promise<>::resolved();
        };
        parts.postEvent = [this](const std::string& name, const Json& event) {
            if (event["WHAT"].asText() == "asset_time")
                told.push_back(event["COURSE"].asText() + " " + event["HOLE"].asText());
            else if (name == "dlc-failure")
                told.push_back(name);
        };
    }
    ContentServer server;
    World storage;
    ContentPlayer player{server, storage.part<DataFolder>().at("")};
    Node& node = Node::create("bar");
    Picture& fill = node.add<Picture>();
    BarLook& look = node.add<BarLook>();
    DownloadBarController& bar = node.add<DownloadBarController>();
    std::vector<std::string> told;
    bool isRequired = false;
    LogCapture log;
};

}

TEST_F(DownloadBarTest, BringsTheHolesThatWillBePlayed) {
    EXPECT_FALSE(node.isActive());
    auto ready = bar.downloadCoursesIfNeeded({{"lake", 1}, {"lake", 2}, {"built-in", 1}}, isRequired);
    EXPECT_TRUE(isRequired && node.isActive());
    float filled = 0;
    ASSERT_TRUE(player.runUntil([&] {
        EXPECT_GE(fill.fillAmount(), filled);
        filled = fill.fillAmount();
        EXPECT_EQ(look.share(), filled);
        return !ready.isPending();
    }));
    EXPECT_TRUE(ready.isResolved());
    EXPECT_EQ(filled, 1);
    EXPECT_FALSE(node.isActive());
    // A transfer is reported once its bundle is there, the last one after the lock is off.
    EXPECT_EQ(told, (std::vector<std::string>{"lock DOWNLOAD_BAR_LOCK", "lake 01", "unlock DOWNLOAD_BAR_LOCK",
                                              "lake 02", "goes on"}));
    EXPECT_TRUE(bar.downloadCoursesIfNeeded({{"lake", 1}}, isRequired).isResolved());
    EXPECT_FALSE(isRequired);
}

TEST_F(DownloadBarTest, AScreenThatGoesMeanwhileLeavesNothingLocked) {
    bar.downloadCoursesIfNeeded({{"lake", 1}}, isRequired);
    player.world.frame();
    node.destroy();
    player.world.frame();
    EXPECT_EQ(told, (std::vector<std::string>{"lock DOWNLOAD_BAR_LOCK", "unlock DOWNLOAD_BAR_LOCK"}));
}

TEST_F(DownloadBarTest, AFailureIsToldAndNothingStaysLocked) {
    server.folder().remove("courses/lake_02_b");
    auto ready = bar.downloadCoursesIfNeeded({{"lake", 2}}, isRequired);
    ready.catchError([] {});
    ASSERT_TRUE(player.runUntil([&] { return !ready.isPending(); }));
    EXPECT_EQ(ready.failure().message(), "Failed to download asset bundles");
    EXPECT_FALSE(node.isActive());
    EXPECT_EQ(told, (std::vector<std::string>{"lock DOWNLOAD_BAR_LOCK", "dlc-failure", "system.download-error",
                                              "unlock DOWNLOAD_BAR_LOCK", "lake 02"}));
}
