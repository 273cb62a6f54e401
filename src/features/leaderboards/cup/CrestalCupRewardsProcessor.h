#pragma once
#include "engine/async/Promise.h"

namespace Game {

using namespace engine;

namespace CrestalCupRewardsProcessor {

// Claims what the latest cup has brought, part by part: battles, tournaments, then the whole. Each shows how it ended,
// and opens its bag. Rejected when a claim fails: what is left then waits for another time.
Promise<> processAllCrestalCupRewards();

}

}
