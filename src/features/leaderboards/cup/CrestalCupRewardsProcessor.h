#pragma once
#include "engine/async/Promise.h"

namespace Game {

using namespace engine;

class UIView;

namespace CrestalCupRewardsProcessor {

enum class Results { Shown, LeftOut };

// Shows how the latest cup has ended, on one page over home, with all that its parts have won. Left out, a bag shows
// what has been won. Rejected when the player leaves home while the page is open, or when the claim fails: what is left
// then waits for another time.
Promise<> processAllCrestalCupRewards(UIView& home, Results results);

}

}
