/*
 * Reads the machine's real clocks: wall time cut to 100 ns steps, and a running count of seconds
 * that goes on during sleep where CLOCK_BOOTTIME can be read.
 */
#include "engine/time/Clock.h"

#include <ctime>

namespace engine {

Instant SystemClock::utc() const { return std::chrono::time_point_cast<Duration>(std::chrono::system_clock::now()); }
double SystemClock::monotonic() const {
#ifdef CLOCK_BOOTTIME  // where the steady clock stands still while the machine sleeps
    timespec sinceBoot{};
    if (clock_gettime(CLOCK_BOOTTIME, &sinceBoot) == 0)
        return double(sinceBoot.tv_sec) + double(sinceBoot.tv_nsec) / 1e9;
#endif
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

}
