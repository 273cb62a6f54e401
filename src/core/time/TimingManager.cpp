/*
 * Measures the time from `reset` to `stop` on the monotonic clock, without pauses, and collects
 * named moments on the way. The one measurement belongs to the current world. Its isRunning flag
 * tells whether it has begun and not ended, while runningSince tells whether time is counting just
 * now.
 */
#include "core/time/TimingManager.h"

#include "core/Log.h"
#include "engine/device/Device.h"
#include "engine/world/World.h"

namespace Game::TimingManager {

namespace {

struct Measurement {
    explicit Measurement(World& world) : world(world) {}
    double now() const { return world.clock().monotonic(); }
    void begin() {
        const Device& device = Device::current();
        results = {.device = device.model(), .os = device.operatingSystem()};
        passed = 0;
        runningSince = now();
        isRunning = true;
    }
    void pause() {
        // Emptying runningSince makes a second pause add nothing.
        if (runningSince) passed += now() - *std::exchange(runningSince, std::nullopt);
    }
    void split(std::string_view where) {
        const double seconds = passed + (runningSince ? now() - *runningSince : 0);
        const auto miliseconds = std::int64_t(seconds * 1000);
        // With 3.5 s before a pause and 1 s since it, the moment is at 4500; if the last one was
        // at 3000, its split is 1500.
        const std::int64_t before = results.results.empty() ? 0 : results.results.back().miliseconds;
        results.results.push_back({std::string(where), miliseconds, miliseconds - before});
    }

    World& world;
    TimingResults results;
    double passed = 0;                   // seconds until the last pause
    std::optional<double> runningSince;  // none during a pause
    bool isRunning = false;
};

Measurement& measurement() { return World::current().part<Measurement>(); }

}

void reset() {
    LOG_INFO("TimingManager load-times - reset");
    measurement().begin();
}

void split(std::string_view where) {
    if (measurement().isRunning) measurement().split(where);
}

void pause() {
    if (!measurement().isRunning) return;
    LOG_INFO("TimingManager load-times - pause");
    measurement().pause();
}

void resume() {
    Measurement& running = measurement();
    if (!running.isRunning) return;
    LOG_INFO("TimingManager load-times - resume");
    // A resume without a pause must keep the old start, or the time since then would be lost.
    if (!running.runningSince) running.runningSince = running.now();
}

std::optional<TimingResults> stop(std::string_view where) {
    Measurement& running = measurement();
    // Clears the flag at once, so that a second stop gives none.
    if (!std::exchange(running.isRunning, false)) return std::nullopt;
    LOG_INFO("TimingManager load-times - stop");
    running.pause();
    running.split(where);
    return std::move(running.results);
}

}
