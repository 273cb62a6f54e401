#pragma once
#include <thread>

#include "../tests/account/SkipTutorial.h"
#include "Bench.h"
#include "app/BootFlowManager.h"
#include "app/StartupManager.h"
#include "engine/interface/Pictures.h"
#include "engine/net/ServerPort.h"
#include "engine/picture/GraphicsDevice.h"
#include "engine/text/FallbackFonts.h"
#include "net/services/BuildSettings.h"
#include "server/GameServer.h"

namespace Game {

// A player in the main menu, on a real server, at 60 frames a second.
struct PlayerAtHome {
    static constexpr auto frameTime = std::chrono::microseconds(16'667);

    GameServer server;
    World disk;
    engine::ServerPort port{server, 0};
    std::thread serving{[this] { port.run(); }};
    World world{{.dataFolder = disk.part<DataFolder>().at("player")}};
    World::Scope scope{world};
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
        world.part<BuildSettings>().useServer("http://127.0.0.1:" + std::to_string(port.port()));
        world.part<Pictures>().areReadBesideFrames = true;
        openFallbackFontsBesideFrames(world);
        if (picture == Picture::Drawn)
            device = std::make_shared<GraphicsDevice>(GraphicsDevice::Settings{.width = 540, .height = 960});
        if (device) world.part<Graphics>().use(device);
        BootFlowManager::loadBootScene(world);
        while (!Game::StartupManager::gameReady()) frame();
        frames(60);
    }
    ~PlayerAtHome() {
        port.stop();
        serving.join();
    }
    double frame() {  // seconds that its own thread has worked
        const auto next = std::chrono::steady_clock::now() + frameTime;
        const double begin = secondsWorked();
        world.frame();
        const double worked = secondsWorked() - begin;
        if (device) device->show();
        std::this_thread::sleep_until(next);
        return worked;
    }
    double frames(int count) {  // the longest of them
        double longest = 0;
        while (count--) longest = std::max(longest, frame());
        return longest;
    }
};

}
