#pragma once
#include "engine/async/Promise.h"

namespace Game {

using namespace engine;

class UIView;

namespace CrestalCupRewardsProcessor {

enum class First { Notice, Results };

// Tells over home how the latest cup has ended, with all that its parts have won: on a notice, which leads to the
// results, or at once on their page. Rejected when the player leaves home meanwhile, or when the claim fails: what is
// left then waits for another time.
Promise<> processAllCrestalCupRewards(UIView& home, First first);

}

}
