#pragma once
#include "engine/time/Time.h"

namespace Game::TimeUtil {

// A clock that only goes forward. It starts at the time of the device's clock when the game first asked, and adds the
// time that has passed since, awake or asleep, even if somebody sets the device's clock. The server's clock is measured
// against it.
engine::Instant steadyNow();

}
