#pragma once
#include "engine/async/Promise.h"

namespace Game {

using namespace engine;

class UIView;

namespace CrestalCupRewardsProcessor {

// Shows how the latest cup has ended, on one page over home, and then one bag with all that its parts have brought.
// Rejected when the player leaves home while the page is open, or when the claim fails: what is left then waits for
// another time.
Promise<> processAllCrestalCupRewards(UIView& home);

}

}
