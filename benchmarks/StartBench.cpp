#include <ctime>
#include <thread>

#include "Bench.h"
#include "app/BootFlowManager.h"
#include "app/StartupManager.h"
#include "engine/net/ServerPort.h"
#include "engine/picture/GraphicsDevice.h"
#include "net/services/BuildSettings.h"
#include "server/GameServer.h"

using namespace Game;

namespace {

// Of this thread alone: neither neighbours on the machine nor the picture's own threads count.
double secondsWorked() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

// From the first object to the first hole, and until the splash has gone. Gives what the longest frame took.
double longestFrame(const std::string& server, const std::filesystem::path& data,
                    std::shared_ptr<GraphicsDevice> device) {
    constexpr int framesOfFading = 30;
    World world({.dataFolder = data});
    World::Scope scope(world);
    world.part<BuildSettings>().useServer(server);
    if (device) world.part<Graphics>().use(device);
    BootFlowManager::loadBootScene(world);
    double longest = 0;
    for (int left = framesOfFading; left > 0; left -= Game::StartupManager::gameReady()) {
        const double begin = secondsWorked();
        world.frame();
        longest = std::max(longest, secondsWorked() - begin);
        if (device) device->show();
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    return longest;
}

Bench startBench("start", [] {
    GameServer server;
    engine::ServerPort port(server, 0);
    std::thread serving([&port] { port.run(); });
    World disk;
    const auto player = disk.part<DataFolder>().at("player");
    const std::string url = "http://127.0.0.1:" + std::to_string(port.port());
    report("start.longest_frame_new_player", longestFrame(url, player, nullptr) * 1000, "ms");
    report("start.longest_frame", longestFrame(url, player, nullptr) * 1000, "ms");
    // Where the picture is drawn in software, this has a part of that.
    auto device = std::make_shared<GraphicsDevice>(GraphicsDevice::Settings{.width = 540, .height = 960});
    report("start.longest_frame_drawn", longestFrame(url, player, device) * 1000, "ms");
    port.stop();
    serving.join();
});

}
