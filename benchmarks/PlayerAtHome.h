#pragma once
#include "../tests/account/SkipTutorial.h"
#include "Bench.h"
#include "app/BootFlowManager.h"
#include "app/StartupManager.h"
#include "engine/async/Background.h"
#include "engine/interface/Pictures.h"
#include "engine/net/LocalLink.h"
#include "engine/picture/GraphicsDevice.h"
#include "engine/text/Font.h"
#include "server/GameServer.h"

namespace Game {

// A player in the main menu, with a real server, at 60 frames a second of the game's own clock: it waits for what other
// threads work, and for nothing else. The server steps within the frames, and its work is counted apart.
struct PlayerAtHome {
    class Served final : public Peer {
    public:
        explicit Served(GameServer& server) : server(server) {}
        void step(Instant now) override {
            count([&] { server.step(now); });
        }
        void request(const HttpRequest& request, std::function<void(Reply)> answer) override {
            count([&] { server.request(request, std::move(answer)); });
        }
        void opened(Client& client, const SocketRequest& handshake) override {
            count([&] { server.opened(client, handshake); });
        }
        void received(Client& client, std::string text) override {
            count([&] { server.received(client, std::move(text)); });
        }
        void closed(Client& client) override {
            count([&] { server.closed(client); });
        }
        double worked = 0;  // seconds

    private:
        template <class F>
        void count(F call) {
            const double begin = secondsWorked(), before = worked;
            call();
            worked = before + secondsWorked() - begin;  // with what it called of these
        }
        GameServer& server;
    };

    GameServer server;
    Served served{server};
    World disk;
    World world{{.clock = std::make_shared<ManualClock>(), .dataFolder = disk.part<DataFolder>().at("player")}};
    World::Scope scope{world};
    std::shared_ptr<LocalLink> link = std::make_shared<LocalLink>(world, served);
    std::shared_ptr<GraphicsDevice> device;  // none: only what the game itself does takes time

    enum class Picture { Drawn, None };
    // `comes` may change what the server knows of the player, each time that they sign in.
    explicit PlayerAtHome(Picture picture = Picture::Drawn, const std::function<void(ServerPlayer&)>& comes = {}) {
        skipTutorial(server);
        if (comes)
            server.identify = [this, comes, known = server.identify](const engine::HttpHeaders& client) {
                const auto id = known(client);
                if (id) comes(server.player(*id));
                return id;
            };
        world.part<Network>().use(link);
        world.part<Pictures>().areReadBesideFrames = true;
        openFallbackFontsBesideFrames(world);
        if (picture == Picture::Drawn)
            device = std::make_shared<GraphicsDevice>(GraphicsDevice::Settings{.width = 540, .height = 960});
        if (device) world.part<Graphics>().use(device);
        BootFlowManager::loadBootScene(world);
        while (!Game::StartupManager::gameReady()) frame();
        frames(60);
    }
    double frame() {  // seconds that the game's own thread has worked
        const double begin = secondsWorked() - served.worked;
        world.frame();
        const double worked = secondsWorked() - served.worked - begin;
        if (device) device->show();
        engine::detail::finishBackgroundWork(world);
        return worked;
    }
    double frames(int count) {  // the longest of them
        double longest = 0;
        while (count--) longest = std::max(longest, frame());
        return longest;
    }
};

}
