#pragma once
#include "features/store/OpenMysteryRewards.h"

namespace Game {

// What analytics hears of a bag: a line for each thing that was in it, and for some places the bag itself.
void tellClaimedRewards(const OpenMysteryRewardsLoadData& bag, const RewardedItem& reward);
void tellAwardedBag(const OpenMysteryRewardsLoadData& bag);

}
