/*
 * Runs numbered jobs on several threads, and with them measures a hole's land once on a square
 * grid. The constructor walks the way to find its bounds, derives the size of a cell and the
 * corner from them, and then fills one row of points per job, so that no two threads write the
 * same element.
 */
#include "Survey.h"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <exception>
#include <mutex>
#include <thread>

namespace Game::coursemaker {

void onAllCores(int count, const std::function<void(int)>& call) {
    std::atomic<int> next = 0;
    std::exception_ptr error;
    std::mutex mutex;
    auto work = [&] {
        try {
            for (int i; (i = next++) < count;) call(i);
        } catch (...) {
            // A call that throws ends the loop of its own thread, while the others go on taking
            // numbers. Of several errors the last one stored is thrown again, once all threads
            // have joined.
            std::lock_guard lock(mutex);
            error = std::current_exception();
        }
    };
    std::vector<std::thread> threads;
    for (unsigned i = 1; i < std::thread::hardware_concurrency(); ++i) threads.emplace_back(work);
    work();
    for (std::thread& thread : threads) thread.join();
    if (error) std::rethrow_exception(error);
}

Survey::Survey(const Land& land) : land(land) {
    constexpr float smallest = 1230, margin = 170;  // feet; the margin holds what stands beside and behind the play
    const Design& hole = land.design;
    Vec2 low = hole.way.at({0, 0}), high = low;
    for (float along = 0; along <= hole.way.length(); along += 50) {
        Vec2 p = hole.way.at({along, 0});
        low = {std::min(low.x, p.x), std::min(low.y, p.y)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y)};
    }
    float side = std::max({smallest, high.x - low.x + 2 * margin, high.y - low.y + 2 * margin});
    // Rounded up to a tenth of a foot: 1230 feet over 1024 cells are 1.2012, which becomes 1.3, so
    // the square grows to 1331.2 feet.
    cell = std::ceil(side / cells * 10) / 10;
    Vec2 middle = (low + high) * 0.5f;
    corner = Vec2(std::round(middle.x), std::round(middle.y)) - Vec2(cell * cells * 0.5f);

    sites.resize((cells + 1) * (cells + 1));
    heights.resize(sites.size());
    onAllCores(cells + 1, [&](int y) {
        for (int x = 0; x <= cells; ++x) {
            std::size_t i = std::size_t(y) * (cells + 1) + std::size_t(x);
            Vec2 p = place(x, y);
            sites[i] = land.site(p);
            heights[i] = land.height(p, sites[i]);
        }
    });
}

}
