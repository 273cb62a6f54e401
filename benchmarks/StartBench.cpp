#include <ctime>
#include <thread>

#include "Bench.h"
#include "app/BootFlowManager.h"
#include "app/StartupManager.h"
#include "engine/log/Log.h"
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

// From the first object to the first hole, as a player's window does it. Gives the frames' work, longest first.
std::vector<double> start(const std::string& server, const std::filesystem::path& data) {
    World world({.dataFolder = data});
    World::Scope scope(world);
    world.part<BuildSettings>().useServer(server);
    auto device = std::make_shared<GraphicsDevice>(GraphicsDevice::Settings{.width = 540, .height = 960});
    world.part<Graphics>().use(device);
    BootFlowManager::loadBootScene(world);
    std::vector<double> frames;
    Object tmp; double t0=0;
    auto mark=[&](const char* n){ double d=(secondsWorked()-t0)*1000; if (std::getenv("FRAMES") && d>2) std::fprintf(stderr,"  %s %.2f\n", n, d); };
    world.post([&]{mark("posted");}); 
    world.beforeDrawing.subscribe(&tmp,[&]{mark("beforeDrawing");});
    world.mainCamera.subscribe(&tmp,[&]{mark("main");});
    world.interfaceDrawing.subscribe(&tmp,[&]{mark("interface");});
    for (int left = 60; left > 0; left -= Qorvane::StartupManager::gameReady()) {  // and while the splash fades
        double begin = secondsWorked(); t0=begin; world.post([&]{mark("posted");});
        world.frame();
        frames.push_back(secondsWorked() - begin);
        if (std::getenv("FRAMES") && frames.back() > 0.002) std::fprintf(stderr, "%zu %.2f ms\n", frames.size(), frames.back() * 1000);
        if (std::getenv("SYNC")) device->read();
        device->show();
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    std::ranges::sort(frames, std::greater());
    return frames;
}

Bench startBench("start", [] {
    GameServer server;
    engine::ServerPort port(server, 0);
    std::thread serving([&port] { port.run(); });
    World disk;
    const std::string url = "http://127.0.0.1:" + std::to_string(port.port());
    for (const char* name : {"cold", "warm"}) {
        auto frames = start(url, disk.part<DataFolder>().at("player"));
        report(std::string("start.longest_frame_") + name, frames.front() * 1000, "ms");
        report(std::string("start.frames_over_4ms_") + name, double(std::ranges::count_if(frames, [](double t) { return t > 0.004; })), "");
    }
    port.stop();
    serving.join();
});

}
