#pragma once
#include "features/store/RewardPage.h"

namespace Game {

// Decides what a reward leaves open: afterwards `things`, trophies, pins and ranks are all that it is.
Reward drawReward(ServerCall& call, const Reward& promised);

}
