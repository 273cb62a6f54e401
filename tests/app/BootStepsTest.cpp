/*
 * Puts steps of its own into BootSteps and checks which of them run, in what order, and where the
 * player ends up. begin() stops the start between two frames once the core is loaded, when steps
 * can still be added; the frames that a test runs afterwards carry them out. Steps write their
 * names into story, so its order is the order of the calls. A restart brings a new set of steps,
 * to which a test has to add its own again.
 */
#include "app/FeatureStart.h"

#include "app/GameStart.h"
#include "app/ReloadManager.h"
#include "app/SplashController.h"
#include "app/StartupManager.h"
#include "core/Failures.h"
#include "engine/log/Log.h"
#include "menu/ModeSelectScreenController.h"
#include "physics/shots/GolfGameSettings.h"

using namespace Game;

namespace {

constexpr const char* elsewhere = "Blueprints/Screens/SettingsScreen/SettingsScreen";

// The start of a player for whom features have something to do before the menu comes.
struct BootStepsTest : testing::Test {
    // Told of each step that runs.
    Promise<> step(const std::string& name, Promise<> done = Promise<>::resolved()) {
        story.push_back(name);
        return done;
    }
    BootSteps& begin() {
        start.begin();
        EXPECT_TRUE(start.runUntil([] { return Game::StartupManager::coreLoaded(); }));
        BootSteps& steps = start.world.part<BootSteps>();
        steps.behindTheMenu.push_back([this] { story.push_back("notifications"); });
        return steps;
    }

    StartServer server;
    LogCapture log;
    GameStart start{server, server.disk.part<DataFolder>().at("player")};
    std::vector<std::string> story;
};

}

TEST_F(BootStepsTest, OneFollowsTheOtherAndNoneHoldsUpTheMenu) {
    BootSteps& steps = begin();
    // Left pending at first; the copy that the step returns settles when this one is resolved.
    Promise<> claimed;
    steps.activeMatches.push_back(
        [] { return Promise<BootSteps::GameMode>::rejected(std::runtime_error("the match is over")); });
    steps.beforeTheMenu.push_back({"rewards", [&] { return step("rewards", claimed); }});
    steps.beforeTheMenu.push_back(
        {"broken", [&] { return step("broken", Promise<>::rejected(std::runtime_error("no"))); }});
    // Throws without calling step(), so its name never appears in story, yet the messages behind
    // it still get their turn.
    steps.beforeTheMenu.push_back({"throwing", [&]() -> Promise<> { throw std::runtime_error("no"); }});
    steps.beforeTheMenu.push_back(
        {"messages", [&] { return step("messages", Promise<>::rejected(NonFatalException("no news"))); }});
    // After five seconds the start still stands at the rewards: a pending step holds back those
    // behind it and the menu, a failed one does not.
    start.run(5);
    EXPECT_EQ(story, std::vector<std::string>{"rewards"});
    EXPECT_FALSE(start.isInMenu());
    claimed.resolve();
    EXPECT_TRUE(start.reachesTheMenu());
    EXPECT_EQ(story, (std::vector<std::string>{"rewards", "broken", "messages", "notifications"}));
    EXPECT_FALSE(start.messageButton());

    ReloadManager::reloadNextFrame();
    // The restart comes with the next frame, so the old menu has to vanish first; otherwise
    // reachesTheMenu() would be content with it.
    ASSERT_TRUE(start.runUntil([&] { return !start.isInMenu(); }, 1) && start.reachesTheMenu());
    EXPECT_EQ(story.size(), 4u) << "the features of the old game are gone";
}

// The player is sent to a screen, or to a popup such as the store, behind which the menu comes.
TEST_F(BootStepsTest, WhoWasSentElsewhereStaysThere) {
    LayerType place = LayerType::Screen;
    const auto addMessage = [&](BootSteps& steps) {
        steps.beforeTheMenu.push_back({"messages",
                                       [&] {
                                           // The step sends the player off and then rejects, and
                                           // the game still becomes ready.
                                           UIManager::instance()->loadViewIntoLayer(elsewhere, place);
                                           return step("messages",
                                                       Promise<>::rejected(NonFatalException("redirected")));
                                       },
                                       true});
    };
    addMessage(begin());
    start.run(10);
    ASSERT_TRUE(start.shown(LayerType::Screen) && start.isFree());
    EXPECT_EQ(start.shown(LayerType::Screen)->path, elsewhere);
    EXPECT_TRUE(Game::StartupManager::gameReady() && !start.world.find<SplashController>());
    EXPECT_EQ(story.back(), "notifications");

    place = LayerType::Popups;
    ReloadManager::reloadNextFrame();
    // coreLoaded() is still true from the old game here. Without waiting for it to turn false, the
    // message would go to the old steps, which the restart discards.
    ASSERT_TRUE(start.runUntil([] { return !Game::StartupManager::coreLoaded(); }, 1));
    ASSERT_TRUE(start.runUntil([] { return Game::StartupManager::coreLoaded(); }));
    addMessage(start.world.part<BootSteps>());
    EXPECT_TRUE(start.reachesTheMenu());
    EXPECT_EQ(start.shown(LayerType::Popups)->path, elsewhere);
}

TEST_F(BootStepsTest, AMatchThatGoesOnComesBeforeAllElse) {
    BootSteps& steps = begin();
    steps.activeMatches.push_back([] {
        // Heron 4 is the hole that StartServer adds, so this server has its files.
        auto& settings = *GolfGameSettings::instance();
        settings.currentCourseAssetName = "heron", settings.currentHoleNumber = 4, settings.currentHolePar = 3;
        return Promise<BootSteps::GameMode>::resolved(FlowManager::GameModeLaunchData{testSinglePlayerGameMode});
    });
    steps.beforeTheMenu.push_back({"rewards", [&] { return step("rewards"); }});
    ASSERT_TRUE(start.runUntil([&] { return !start.world.find<SplashController>(); }));
    EXPECT_TRUE(start.shown(LayerType::Notification)) << "it goes unseen, behind the loading screen";
    ASSERT_TRUE(start.runUntil([&] { return start.isPlaying(); }));
    // The rewards were added but did not run: a match that goes on replaces the steps before the
    // menu, while those behind it still run.
    EXPECT_EQ(story, std::vector<std::string>{"notifications"});
}
