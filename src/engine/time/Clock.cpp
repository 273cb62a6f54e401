#include "engine/time/Clock.h"

namespace engine {

Instant SystemClock::utc() const { return std::chrono::time_point_cast<Duration>(std::chrono::system_clock::now()); }
double SystemClock::monotonic() const {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

}
