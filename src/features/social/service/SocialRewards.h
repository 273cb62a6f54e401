#pragma once
#include "engine/async/Promise.h"

namespace Game {

// Gives the bag for the first sign-in with a social network. When that fails, it is rejected, and the next start tries
// it again.
engine::Promise<> processSocialRewards();

}
