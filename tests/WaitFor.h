#pragma once
#include <chrono>
#include <thread>

// Waits for what another thread, program or socket does, and calls `frame` meanwhile. How long that takes is up to the
// machine and to all that runs there: the limit ends a test only where something hangs.
template <class IsTrue, class Frame>
bool waitFor(IsTrue isTrue, Frame frame) {
    using namespace std::chrono;
    constexpr minutes hangs(5);
    for (const auto begin = steady_clock::now(); !isTrue() && steady_clock::now() - begin < hangs;)
        frame(), std::this_thread::sleep_for(milliseconds(1));
    return isTrue();
}
