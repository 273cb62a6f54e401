#pragma once
#include "engine/async/Promise.h"

namespace Game {

// Gives the bag for the first sign-in with a social network. Rejected when it could not be fetched; the next start
// tries again.
engine::Promise<> processSocialRewards();

}
