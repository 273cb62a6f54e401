#pragma once
#include "engine/async/Promise.h"

namespace Game {

using namespace engine;

class UIView;

namespace CrestalCupRewardsProcessor {

// How the latest cup has ended, on one page over home, and one bag with all that its parts have brought. Rejected when
// the player leaves the page with home, or the claim fails: what is left then waits for another time.
Promise<> processAllCrestalCupRewards(UIView& home);

}

}
