#include "app/BackgroundLoadingController.h"

#include "account/AuthServiceApi.h"
#include "account/BootServiceApi.h"
#include "app/GameStart.h"
#include "app/ReloadManager.h"
#include "app/SplashController.h"
#include "core/services/ServiceLocator.h"
#include "engine/log/Log.h"

using namespace Game;

namespace {

// A server that wants a picture of its own behind the login. The picture comes at once or never.
struct PaintedServer final : Peer {
    explicit PaintedServer(Peer& server) : server(server) {}
    void step(Instant now) override { server.step(now); }
    void request(const HttpRequest& request, std::function<void(Reply)> answer) override {
        if (request.url == "/spring.png") {
            if (!hangs) answer({.response = {.status = 200, .body = encodePng(Image(20, 30))}});
            return;
        }
        server.request(request, [&](Reply reply) {
            static constexpr std::string_view none = R"("customBootScreen":"")";
            if (const auto place = reply.response.body.find(none); place != std::string::npos)
                reply.response.body.replace(place, none.size(), R"("customBootScreen":"http://server/spring.png")");
            answer(std::move(reply));
        });
    }
    void opened(Client& client, const SocketRequest& handshake) override { server.opened(client, handshake); }
    void received(Client& client, std::string text) override { server.received(client, std::move(text)); }
    void closed(Client& client) override { server.closed(client); }

    Peer& server;
    bool hangs = false;
};

}

TEST(BackgroundLoading, TheLoginWaitsForTheServersPictureButNotForLong) {
    StartServer disk;
    PaintedServer server(disk);
    LogCapture log;
    GameStart start(server, disk.disk.part<DataFolder>().at("player"));
    start.begin();
    ASSERT_TRUE(start.reachesTheMenu());
    getService<AuthServiceApi>().logout(AfterLogout::StartAnew);
    for (bool hangs : {true, false}) {
        server.hangs = hangs;
        ASSERT_TRUE(start.runUntil([&] { return !start.shown(LayerType::Screen); }, 2));
        const double begin = start.world.time.real;
        ASSERT_TRUE(start.runUntil([&] { return start.shown(LayerType::Background); }, 20));
        const double waited = start.world.time.real - begin;
        EXPECT_EQ(waited > BackgroundLoadingController::longestWait, hangs) << waited;
        const auto* picture = start.shown(LayerType::Background)->node().findBelow<WebImage>();
        EXPECT_EQ(picture->image->sprite() != nullptr, !hangs);
        ASSERT_TRUE(start.runUntil([&] { return start.shown(LayerType::Screen); }, 2));
        EXPECT_EQ(start.shown(LayerType::Screen)->path, BlueprintPaths::LoginScreen);
        EXPECT_TRUE(start.runUntil([&] { return !start.world.find<SplashController>(); }, 1));
        ReloadManager::reloadNextFrame();
    }
}
