/*
 * Logs out on a server whose login picture either hangs or arrives, and measures how long the
 * background takes to come. PaintedServer puts a new server into StartServer and swallows requests
 * for the picture while hangs is set. The test goes to the menu once and then through three
 * restarts, the first brought by the logout, the others by ReloadManager.
 */
#include "app/SplashController.h"

#include "../account/SkipTutorial.h"
#include "../net/Relay.h"
#include "../server/OwnContent.h"
#include "account/AuthServiceApi.h"
#include "account/BootServiceApi.h"
#include "account/LoginManager.h"
#include "app/GameStart.h"
#include "app/ReloadManager.h"
#include "core/services/ServiceLocator.h"
#include "engine/log/Log.h"

using namespace Game;

namespace {

// The host has put a picture of their own behind the login. It comes at once or never.
struct PaintedServer final : Relay {
    explicit PaintedServer(StartServer& start)
        : Relay(start),
          content(contentWith(start.disk.part<DataFolder>(), {{"images/login.png", encodePng(Image(20, 30))}})) {
        // Let go first, since the assignment alone would release the old server only after the new
        // one had been built on the same folders.
        start.server.reset();
        start.server = std::make_shared<GameServer>(
            GameServer::Settings{.content = content.at("").string(),
                                 .made = start.made.at("").string(),
                                 .bundles = start.disk.part<DataFolder>().at("bundles").string()});
        skipTutorial(*start.server);
    }
    void request(const HttpRequest& request, std::function<void(Reply)> answer) override {
        // A hanging request is dropped without an answer or an error, so the game has to give up
        // by itself.
        if (!hangs || !request.url.starts_with("/images/login.png")) Relay::request(request, std::move(answer));
    }

    const Folder content;
    bool hangs = false;
};

}

TEST(BackgroundLoading, TheLoginWaitsForTheServersPictureButNotForLong) {
    StartServer own;
    PaintedServer server(own);
    LogCapture log;
    GameStart start(server, own.disk.part<DataFolder>().at("player"));
    start.begin();
    ASSERT_TRUE(start.reachesTheMenu());
    getService<AuthServiceApi>().logout(AfterLogout::StartAnew);
    constexpr int first = 20, replaced = 40;  // the picture's width
    // Round one hangs and shows no picture, width 0. Round two gets the one 20 wide, round three
    // the one 40 wide written just before, so a copy kept from round two would be noticed.
    for (auto& [hangs, width] : {std::pair{true, first}, {false, first}, {false, replaced}}) {
        server.hangs = hangs;
        if (width == replaced) server.content.write("images/login.png", encodePng(Image(replaced, 60)));
        // The old screen has to go first, or the measured wait would begin before the restart.
        ASSERT_TRUE(start.runUntil([&] { return !start.shown(LayerType::Screen); }, 2));
        const double begin = start.world.time.real;
        ASSERT_TRUE(start.runUntil([&] { return start.shown(LayerType::Background); }, 20));
        const double waited = start.world.time.real - begin;
        EXPECT_EQ(waited > BackgroundLoadingController::longestWait, hangs) << waited;
        const auto* picture = start.shown(LayerType::Background)->node().findBelow<WebImage>();
        EXPECT_EQ(picture->image->sprite() ? picture->image->sprite()->size.x : 0, hangs ? 0 : width);
        ASSERT_TRUE(start.runUntil([&] { return start.shown(LayerType::Screen); }, 2));
        EXPECT_EQ(start.shown(LayerType::Screen)->path, loginScreen);
        EXPECT_TRUE(start.runUntil([&] { return !start.world.find<SplashController>(); }, 1));
        ReloadManager::reloadNextFrame();
    }
}
