#pragma once
#include "models/TournamentConfig.h"

namespace Game {

// What a place pays to golfers of this tier: more for better ones. Both the server and the screens use it.
BagRewardPreview scaledFor(const TournamentConfigItem::RewardTierConfig& tier, const BagRewardPreview& preview);
int scaleValue(int value, int percentAdjust);  // rounded up

}
