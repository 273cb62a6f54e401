#include <gtest/gtest.h>

#include "app/BootFlowManager.h"
#include "app/FlowManager.h"
#include "app/ReloadManager.h"
#include "app/SplashController.h"
#include "app/StartupManager.h"
#include "core/publisher/SingletonSceneBehaviour.h"
#include "core/time/TimeUtil.h"
#include "engine/blueprint/States.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "engine/log/Log.h"
#include "engine/net/LocalLink.h"
#include "net/services/BuildSettings.h"
#include "physics/course/CourseManager.h"
#include "server/GameServer.h"
#include "ui/views/ViewExample.h"

using namespace Game;
namespace fs = std::filesystem;

namespace {

// The local server with one hole, and a list of what is asked of it.
struct StartServer final : Peer {
    StartServer() {
        for (auto& file : fs::recursive_directory_iterator("build/content"))
            if (std::string path = file.path().string();
                file.is_regular_file() && path.find("heron") != path.npos &&
                (path.find("hole-04") != path.npos || path.find("Hole04") != path.npos))
                made.write(fs::relative(path, "build/content").string(),
                           *Folder("build/content").read(fs::relative(path, "build/content").string()));
        restart();
    }
    void restart() {
        server.emplace(GameServer::Settings{.made = made.at(""), .bundles = disk.part<DataFolder>().at("bundles")});
    }
    void step(Instant now) override { server->step(now); }
    void request(const HttpRequest& request, std::function<void(Reply)> answer) override {
        if (request.url.starts_with("/content/")) asked.push_back(request.url);
        server->request(request, [&](Reply reply) {
            if (request.url.find("/courses/") != std::string::npos) reply.breaksAfter = std::exchange(breaksAfter, {});
            answer(std::move(reply));
        });
    }
    void opened(Client& client, const SocketRequest& handshake) override { server->opened(client, handshake); }
    void received(Client& client, std::string text) override { server->received(client, std::move(text)); }
    void closed(Client& client) override { server->closed(client); }
    std::vector<std::string> bundlesAsked() {
        std::vector<std::string> names;
        for (auto& url : std::exchange(asked, {}))
            if (url.find("manifest") == url.npos) names.push_back(url.substr(url.rfind('/') + 1, 8));
        return names;
    }

    World disk;
    Folder made = disk.part<DataFolder>().inside("made");
    std::optional<std::size_t> breaksAfter;  // of the next hole that is asked for
    std::vector<std::string> asked;
    std::optional<GameServer> server;
};

// One start of the game. Holes do not come with it: its own content lacks them.
struct GameStart {
    GameStart(StartServer& server, const fs::path& data)
        : world{{.clock = std::make_shared<ManualClock>(),
                 .dataFolder = data,
                 .contentFolders = {"content"},
                 .usesThreads = false}},
          link(std::make_shared<LocalLink>(world, server)) {
        world.part<Network>().use(link);
        world.part<BuildSettings>().useServer("http://server");
        world.part<FirstView>().path = "Scenes/TeeView";
    }
    void begin() { BootFlowManager::loadBootScene(world); }
    bool runUntil(const std::function<bool()>& isTrue, float atMost = 60) {
        for (double end = world.time.real + atMost; !isTrue() && world.time.real < end;) world.frame();
        return isTrue();
    }
    bool reachesTheHole() {
        return runUntil([] { return Game::StartupManager::gameReady(); }) && CourseManager::instance()->CurrentHole;
    }
    Button* messageButton() {
        auto* interface = Game::UIManager::instance();
        auto* layer = interface ? interface->getUILayer(Game::LayerType::FatalMessage) : nullptr;
        auto* message = layer ? layer->getCurrentView() : nullptr;
        if (!message || !message->doneShowing) return nullptr;
        for (Button* button : message->node().findAllBelow<Button>())
            for (auto* label : button->node().findAllBelow<Label>())
                if (label->text() == "OK") return button;
        return nullptr;
    }

    World world;
    World::Scope scope{world};
    std::shared_ptr<LocalLink> link;
};

struct GameStartTest : testing::Test {
    StartServer server;
    fs::path device = server.disk.part<DataFolder>().at("player");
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
            EXPECT_GE(splash->loadingIcon->share(), share);
            share = splash->loadingIcon->share();
            return Game::StartupManager::gameReady();
        }));
        EXPECT_TRUE(CourseManager::instance()->CurrentHole);
        EXPECT_GT(share, 0);
        EXPECT_TRUE(first.runUntil([&] { return !first.world.find<SplashController>(); }, 1));
        EXPECT_EQ(server.bundlesAsked(), std::vector<std::string>{"heron_04"});
    }
    {
        GameStart second(server, device);
        second.begin();
        EXPECT_TRUE(second.reachesTheHole());
        EXPECT_TRUE(server.bundlesAsked().empty());
    }
    const std::string file = "blueprints/Blueprints/Courses/heron/Hole04.blueprint";
    server.made.write(file, *server.made.read(file) + "  Node newBench\n");
    server.restart();
    GameStart third(server, device);
    third.begin();
    EXPECT_TRUE(third.reachesTheHole());
    EXPECT_EQ(server.bundlesAsked(), std::vector<std::string>{"heron_04"});
    EXPECT_TRUE(CourseManager::instance()->CurrentHole->node().child("newBench"));
}

TEST_F(GameStartTest, WaitsForTheServer) {
    GameStart start(server, device);
    start.link->weather().isDown = true;
    start.begin();
    auto* splash = start.world.find<SplashController>();
    EXPECT_TRUE(start.runUntil([&] { return splash->node().get<States>()->current() == "noConnection"; }));
    start.link->weather().isDown = false;
    EXPECT_TRUE(start.reachesTheHole());
}

TEST_F(GameStartTest, FetchesWhatWasDamagedOnTheDevice) {
    const auto bundles = Folder(device).inside("DownloadedAssets/DownloadedBundles/android/courses");
    {
        GameStart first(server, device);
        first.begin();
        ASSERT_TRUE(first.reachesTheHole());
    }
    bundles.write(bundles.files().at(0), "nonsense");
    GameStart second(server, device);
    second.begin();
    ASSERT_TRUE(second.runUntil([&] { return second.messageButton() != nullptr; }));
    second.messageButton()->click();
    EXPECT_TRUE(second.reachesTheHole());
}

TEST_F(GameStartTest, ASoftRestartBeginsLikeANewProcess) {
    struct Adviser : Tarnwick::SingletonSceneBehaviour<Adviser> {};  // of the publisher's library
    GameStart start(server, device);
    start.begin();
    ASSERT_TRUE(start.runUntil([] { return ReloadManager::instanceValid(); }));
    Ref<Adviser> adviser = Adviser::Instance();
    ASSERT_TRUE(adviser);
    TimeScale::push(0.5f);
    ReloadManager::reloadNextFrame();
    ASSERT_TRUE(start.runUntil([&] { return !adviser && start.world.find<SplashController>(); }, 1));
    EXPECT_TRUE(Adviser::Instance());
    EXPECT_EQ(TimeScale::get(), 1);
}

// A short cut of the line is nobody's business. After a long one the player is told, and the game goes on from there.
TEST_F(GameStartTest, GoesOnAfterACutDownload) {
    server.breaksAfter = 100'000;
    GameStart start(server, device);
    start.begin();
    EXPECT_TRUE(start.runUntil([&] { return !server.breaksAfter; }));
    start.link->weather().isDown = true;
    ASSERT_TRUE(start.runUntil([&] { return start.messageButton() != nullptr; }));
    EXPECT_FALSE(Game::StartupManager::gameReady());
    start.messageButton()->click();
    start.runUntil([] { return false; }, 10);
    start.link->weather().isDown = false;
    EXPECT_TRUE(start.reachesTheHole());
    EXPECT_FALSE(start.messageButton());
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
