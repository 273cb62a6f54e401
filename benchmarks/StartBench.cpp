#include <thread>

#include "../tests/account/SkipTutorial.h"
#include "Bench.h"
#include "app/BootFlowManager.h"
#include "app/StartupManager.h"
#include "engine/interface/Pictures.h"
#include "engine/net/Peer.h"
#include "engine/picture/GraphicsDevice.h"
#include "net/services/BuildSettings.h"
#include "server/GameServer.h"
#include "ui/views/FlowManager.h"
#include "ui/views/ViewExample.h"

using namespace Game;

namespace {

struct Start {
    double longestFrame = 0, toMenu = 0;  // seconds: of work; of the clock, since the first frame
    void takeLess(const Start& other) {
        longestFrame = std::min(longestFrame, other.longestFrame), toMenu = std::min(toMenu, other.toMenu);
    }
};

// From the first object to the main menu, and until the splash has gone.
Start start(const std::string& server, const std::filesystem::path& data, std::shared_ptr<GraphicsDevice> device) {
    constexpr int framesOfFading = 30;
    World world({.dataFolder = data});
    World::Scope scope(world);
    world.part<BuildSettings>().useServer(server);
    world.part<FirstView>().path = mainMenuScreen.path;  // on some days a greeting would wait for a finger before it
    world.part<Pictures>().areReadBesideFrames = true;
    if (device) world.part<Graphics>().use(device);
    BootFlowManager::loadBootScene(world);
    Start result;
    const auto began = std::chrono::steady_clock::now();
    for (int left = framesOfFading; left > 0; left -= Game::StartupManager::gameReady()) {
        const double begin = secondsWorked();
        world.frame();
        result.longestFrame = std::max(result.longestFrame, secondsWorked() - begin);
        if (device) device->show();
        if (!Game::StartupManager::gameReady())
            result.toMenu = std::chrono::duration<double>(std::chrono::steady_clock::now() - began).count();
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    return result;
}

Bench startBench("start", [] {
    GameServer server;
    skipTutorial(server);
    engine::ServerPort port(server, 0);
    std::thread serving([&port] { port.run(); });
    World disk;
    const auto player = disk.part<DataFolder>().at("player");
    const std::string url = "http://127.0.0.1:" + std::to_string(port.port());
    // The least of several: what others on the machine add is not the game's.
    Start first = start(url, player, nullptr), next = start(url, player, nullptr);
    for (int again = 0; again < 5; ++again) {
        first.takeLess(start(url, disk.part<DataFolder>().at("player-" + std::to_string(again)), nullptr));
        next.takeLess(start(url, player, nullptr));
    }
    report("start.longest_frame_new_player", first.longestFrame * 1000, "ms");
    report("start.longest_frame", next.longestFrame * 1000, "ms");
    // Where the picture is drawn in software, these have a part of that: with a new device each time, as in a new
    // process.
    const auto newDevice = [] {
        return std::make_shared<GraphicsDevice>(GraphicsDevice::Settings{.width = 540, .height = 960});
    };
    Start newcomer{.longestFrame = 1e9, .toMenu = 1e9}, drawn = newcomer;
    for (int again = 0; again < 5; ++again) {
        newcomer.takeLess(start(url, disk.part<DataFolder>().at("newcomer-" + std::to_string(again)), newDevice()));
        drawn.takeLess(start(url, player, newDevice()));
    }
    report("start.longest_frame_drawn", drawn.longestFrame * 1000, "ms");
    report("start.to_menu_new_player", newcomer.toMenu * 1000, "ms");
    report("start.to_menu", drawn.toMenu * 1000, "ms");
    port.stop();
    serving.join();
});

}
