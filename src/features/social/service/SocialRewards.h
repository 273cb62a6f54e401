#pragma once
#include "engine/async/Promise.h"

namespace Game {

// The bag for who has signed in with a social network for the first time. Rejected when it could not be had: the next
// start tries again.
engine::Promise<> processSocialRewards();

}
