#pragma once
#include "features/store/OpenMysteryRewards.h"

namespace Game {

// What analytics hears about a bag: a line for each thing in it, and in some places a line for the bag itself.
void tellClaimedRewards(const OpenMysteryRewardsLoadData& bag, const RewardedItem& reward);
void tellAwardedBag(const OpenMysteryRewardsLoadData& bag);

}
