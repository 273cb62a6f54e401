#pragma once
#include "engine/async/Promise.h"

namespace Game {

using namespace engine;

namespace LeaderboardRewardsProcessor {

// A league that has ended while the player was away, as he finds it at the start: the final table, his division when it is
// another one now, and his bag. All results that wait are claimed, the last one is shown. Resolves when the last window
// has closed, at once when nothing has ended; rejected when the claim fails.
Promise<> processRewards();

}

}
