#pragma once
#include "engine/time/Time.h"

namespace Game::TimeUtil {

// The device's clock as it stood when the game first asked; from there it goes on by what has passed, awake or asleep,
// whoever sets the clock meanwhile. The server's clock is measured against it.
engine::Instant steadyNow();

}
