/*
 * Replaces and adds pictures, missions and tasks while the server is running, and checks that
 * phones get the new ones and that mistakes are reported only as long as something is missing. A
 * picture is recognised by its width, so a replacement needs a width of its own. Tests in which a
 * second file comes later let about a minute pass, without touching the first file again.
 */
#include <thread>

#include "HostsFiles.h"
#include "account/server/AccountPage.h"
#include "assets/AssetManager.h"
#include "features/progression/AchievementUserData.h"

using namespace Game;

namespace {

constexpr const char* strip = "images/news/rings.png";

// Gives 0 for a picture that fails to load, is empty or isn't there after ten seconds, so no real
// width can be mistaken for a failure.
int widthOf(Phone& phone, const std::string& picture) {
    World::Scope inHand(phone.world);
    const auto loaded = AssetManager::instance()->loadTexture("/" + picture);
    phone.runUntil([&] { return !loaded.isPending(); }, 10);
    return loaded.isResolved() && loaded.value() ? loaded.value()->width : 0;
}

bool isOnDevice(const std::string& picture) {
    return AssetManager::instance()->pictures().isStreamedAssetCached("http://server/images/news/" + picture);
}

}

TEST_F(HostsFiles, AReplacedPictureIsSeenAfterTheNextStart) {
    // The picture must be wider than its replacement of 50, or the two couldn't be told apart.
    const int before = widthOf(*ada, strip);
    ASSERT_GT(before, 50);
    content.write(strip, encodePng(Image(50, 20)));
    bob.reset();
    ada->killAndStart();
    EXPECT_EQ(widthOf(*ada, strip), 50);
    // Nothing was replaced since the last start, so this one must leave the stored picture where
    // it is.
    ada->killAndStart();
    EXPECT_TRUE(isOnDevice("rings.png")) << "pictures are fetched anew only once";
}

// Files come and go in the folder meanwhile.
TEST_F(HostsFiles, WhoSavesPicturesKeepsNobodyOut) {
    // Rewrites the file without a pause until the thread is destroyed at the end of the test,
    // which asks it to stop and waits for it.
    const std::jthread host([this](std::stop_token isDone) {
        while (!isDone.stop_requested()) content.write("images/news/own.png", std::string(1000, 'x'));
    });
    // Many rounds, so that some of them meet the file half written or just being replaced. A true
    // result from attempt means that the work failed.
    for (int i = 0; i < 300; ++i)
        ASSERT_FALSE(server->attempt("a sign-in", [&] { werePicturesReplaced(*server, server->now()); })) << i;
}

TEST_F(HostsFiles, APictureMayComeAfterTheEntryThatNamesIt) {
    write(messages, fromNowOn("windy", R"({"type": "EventMessageItem", "channels": ["Main Menu"], "link": "bag",
        "toasterImage": "/images/news/own.png", "header": {"en": "Windy evening"}})"));
    const auto isMissing = [this] { return mistakes().find("own.png") != std::string::npos; };
    EXPECT_TRUE(isMissing());
    content.write("images/news/own.png", encodePng(Image(270, 198)));
    // The entry isn't written again: the server has to notice by itself that the picture has come.
    ada->rest(62);
    EXPECT_FALSE(isMissing());
}

TEST_F(HostsFiles, TasksMayComeAfterTheirMissions) {
    const char *missions = "events/missions.json", *tasks = "events/tasks.json";
    const std::string name = "daily-missions", renamed = "evening-missions";
    // Takes the host's real file and renames one series in it. Missions and tasks belong together
    // by this name, so renaming only one file leaves the missions without tasks.
    const auto withOther = [&](const char* file) {
        std::string text = *Folder("content").read(file);
        return text.replace(text.find(name), name.size(), renamed);
    };
    write(missions, withOther(missions));
    const auto lacksTasks = [this] { return mistakes().find("no tasks") != std::string::npos; };
    EXPECT_TRUE(lacksTasks());
    write(tasks, withOther(tasks));
    ada->rest(60);
    EXPECT_FALSE(lacksTasks());
    const auto hasTheirs = [&] {
        return std::ranges::any_of(ada->user()->achievements->activeAchievements,
                                   [&](auto& each) { return each.first.starts_with(renamed); });
    };
    EXPECT_TRUE(hasTheirs());
    bob.reset();
    // A day later the next tasks are due, and they must come from the renamed series too.
    ada->killAndStart(24h);
    EXPECT_TRUE(hasTheirs());
}
