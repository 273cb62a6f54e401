#pragma once
#include "engine/async/Promise.h"

namespace Game {

using namespace engine;

namespace LeaderboardRewardsProcessor {

// Shows, at the start of the game, how a league has ended while the player was away: the player's place, the division
// in which they go on, and what the place has won. All results that wait are claimed, and the last one is shown.
// Resolves when the window has closed, or at once when nothing has ended; rejected when the claim fails.
Promise<> processRewards();

}

}
