/*
 * Starts the whole game against a local server and checks what a player meets on the way:
 * downloads, the splash, a lost connection, a restart, news of other content. Each test makes a
 * GameStart over the fixture's server and data folder, calls begin() and lets time pass until
 * something becomes true. Two GameStarts over the same folder are two launches on one device, so
 * the second finds what the first has left on the disk.
 */
#include "app/GameStart.h"
#include "app/ReloadManager.h"
#include "app/SplashController.h"
#include "app/StartupManager.h"
#include "assets/AssetManager.h"
#include "core/publisher/SingletonSceneBehaviour.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "engine/blueprint/States.h"
#include "engine/log/Log.h"
#include "features/news/service/MessagingCommands.h"
#include "features/social/SocialUserServiceApi.h"
#include "physics/course/CourseManager.h"
#include "server/GameServer.h"
#include "ui/views/ViewExample.h"

using namespace Game;

namespace {

struct GameStartTest : testing::Test {
    StartServer server;
    // The folder lies on the server's disk, so server has to be declared before it.
    std::filesystem::path device = server.disk.part<DataFolder>().at("player");
    LogCapture log;
};

}

TEST_F(GameStartTest, BringsWhatIsMissingOrHasChanged) {
    {
        GameStart first(server, device);
        first.begin();
        auto* splash = first.world.find<SplashController>();
        float share = 0;
        EXPECT_TRUE(first.runUntil([&] {
            // Each share is compared with the last one seen, so a bar that goes back, say from 0.6
            // to 0.5, fails here even if the start succeeds.
            EXPECT_GE(splash->loadingIcon->share(), share);
            share = splash->loadingIcon->share();
            return Game::StartupManager::gameReady();
        }));
        EXPECT_GT(share, 0);
        EXPECT_TRUE(first.runUntil([&] { return !first.world.find<SplashController>(); }, 1));
        EXPECT_TRUE(first.playsTheHole());
        EXPECT_EQ(server.holesAsked(), std::vector<std::string>{"heron_04"});
    }
    {
        GameStart second(server, device);
        second.begin();
        EXPECT_TRUE(second.playsTheHole());
        // The hole is played from the device's copy, so nothing was asked for since the last look
        // at the list.
        EXPECT_TRUE(server.holesAsked().empty());
    }
    const std::string file = "blueprints/Blueprints/Courses/heron/Hole04.blueprint";
    // The added node makes the server's copy differ from the device's. Only a fresh download can
    // give the hole its newBench child, which the last line looks for.
    server.made.write(file, *server.made.read(file) + "  Node newBench\n");
    server.restart();
    GameStart third(server, device);
    third.begin();
    EXPECT_TRUE(third.playsTheHole());
    EXPECT_EQ(server.holesAsked(), std::vector<std::string>{"heron_04"});
    EXPECT_TRUE(CourseManager::instance()->CurrentHole->node().child("newBench"));
}

// `./play --player` with a name that nobody can have: the player hears why, and plays under a made-up one.
TEST_F(GameStartTest, SaysWhyANameIsNotTaken) {
    GameStart start(server, device);
    start.world.part<FirstName>().name = "Maximiliana Elisabeth von Heron";
    start.begin();
    // Looks through the labels of the whole world, since it does not matter which view tells the
    // reason.
    const auto isRefused = [&] {
        return std::ranges::any_of(start.world.findAll<Label>(), [](auto* label) {
            return label->text() == translate("settings", "invalid-name.long");
        });
    };
    EXPECT_TRUE(start.reachesTheMenu());
    EXPECT_TRUE(start.runUntil(isRefused));
}

TEST_F(GameStartTest, TheSplashIsSeenWhenItsPicturesAreThere) {
    GameStart start(server, device);
    start.begin();
    auto* splash = start.world.find<SplashController>();
    // Frames are stepped one by one, as this is exact to a frame: were framesUnseen 3, the first
    // three would show alpha 0 and the fourth alpha 1.
    for (int frame = 0; frame < SplashController::framesUnseen; ++frame) {
        start.world.frame();
        EXPECT_EQ(splash->canvasGroup->alpha(), 0);
    }
    start.world.frame();
    EXPECT_EQ(splash->canvasGroup->alpha(), 1);
}

TEST_F(GameStartTest, WaitsForTheServer) {
    GameStart start(server, device);
    start.link->weather().isDown = true;
    start.begin();
    auto* splash = start.world.find<SplashController>();
    EXPECT_TRUE(start.runUntil([&] { return splash->node().get<States>()->current() == "noConnection"; }));
    // Nobody presses anything: the start has to notice by itself that the connection is back.
    start.link->weather().isDown = false;
    EXPECT_TRUE(start.reachesTheMenu());
}

TEST_F(GameStartTest, FetchesWhatWasDamagedOnTheDevice) {
    const auto bundles = Folder(device).inside("DownloadedAssets/DownloadedBundles/android/courses");
    {
        GameStart first(server, device);
        first.begin();
        ASSERT_TRUE(first.playsTheHole());
    }
    bundles.write(bundles.files().at(0), "nonsense");
    GameStart second(server, device);
    second.begin();
    // Two outcomes are fine: the game replaces the bad file by itself, or it shows a message whose
    // button starts it again, and the hole can be played after that.
    if (!second.playsTheHole()) {
        ASSERT_TRUE(second.messageButton());
        second.messageButton()->click();
        second.run(1);  // leaves the menu and begins anew
        EXPECT_TRUE(second.playsTheHole());
    }
}

TEST_F(GameStartTest, ASoftRestartBeginsLikeANewProcess) {
    struct Adviser : Tarnwick::SingletonSceneBehaviour<Adviser> {};  // of the publisher's library
    GameStart start(server, device);
    start.begin();
    ASSERT_TRUE(start.runUntil([] { return ReloadManager::instanceValid(); }));
    // The Ref turns false when the old Adviser is destroyed, which is how the wait below sees the
    // restart.
    Ref<Adviser> adviser = Adviser::Instance();
    ASSERT_TRUE(adviser);
    // Left without a pop, so that the scale is back at 1 only if the restart resets it.
    TimeScale::push(0.5f);
    ReloadManager::reloadNextFrame();
    ASSERT_TRUE(start.runUntil([&] { return !adviser && start.world.find<SplashController>(); }, 1));
    EXPECT_TRUE(Adviser::Instance());
    EXPECT_EQ(TimeScale::get(), 1);
}

// The player hears nothing of a short break in the connection. After a long one they are told, and the game goes on
// from there.
TEST_F(GameStartTest, GoesOnAfterACutDownload) {
    GameStart start(server, device);
    start.begin();
    ASSERT_TRUE(start.reachesTheMenu());
    server.breaksAfter = 100'000;
    start.practises();
    // An empty breaksAfter means that the cut has happened; only then does the long break begin.
    EXPECT_TRUE(start.runUntil([&] { return !server.breaksAfter; }));
    start.link->weather().isDown = true;
    ASSERT_TRUE(start.runUntil([&] { return start.messageButton() != nullptr; }));
    // Pressed while the link is still down, so the game must bear ten more seconds without it.
    start.messageButton()->click();
    start.run(10);
    start.link->weather().isDown = false;
    EXPECT_TRUE(start.playsTheHole());
    EXPECT_FALSE(start.messageButton());
}

TEST_F(GameStartTest, NewsOfOtherContentWaitUntilTheHoleIsOver) {
    GameStart start(server, device);
    start.begin();
    ASSERT_TRUE(start.playsTheHole());
    const int before = server.timesAskedForNews;
    auto release = [&] {
        for (ServerPlayer* player : server.server->connectedPlayers())
            player->push<MessagingTopic>(DLCManifestUpdatedMessage());
    };
    release();
    start.run(2);
    EXPECT_EQ(server.timesAskedForNews, before);
    ASSERT_TRUE(start.press(LayerType::Gameplay, "exitButton") && start.reachesTheMenu());
    // Held back during the hole, the news lead to exactly one request once the menu is there.
    EXPECT_EQ(server.timesAskedForNews, before + 1);
    release();
    start.run(1);
    EXPECT_EQ(server.timesAskedForNews, before + 2);
}

TEST_F(GameStartTest, BeginsWithTheViewThatADeveloperAskedFor) {
    GameStart start(server, device);
    start.world.part<FirstView>().path = "Modals/GenericModal";
    start.begin();
    ASSERT_TRUE(start.runUntil([] { return Game::StartupManager::gameReady(); }));
    auto* view = Game::UIManager::instance()->getUILayer(Game::LayerType::Popups)->getCurrentView();
    ASSERT_TRUE(view);
    EXPECT_EQ(view->node().findAllBelow<Button>().size(), 4u);  // two answers of its example, the cross and the veil
}
