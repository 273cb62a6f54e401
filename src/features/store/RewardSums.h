#pragma once
#include "models/User.h"

namespace Game {

// Adds the second into the first. Of definitions, packs are in there once; of what was given, equal cards become one
// pack. What has no amount, such as unlocks, is left out.
void aggregateRewardedItem(RewardItem& aggregated, const RewardItem& item);
void aggregateRewardedItem(RewardedItem& aggregated, const RewardedItem& item);

// How many lines they make together.
int getNumberOfRewards(const std::vector<RewardItem>& rewardItems);
int getNumberOfRewarded(const std::vector<RewardedItem>& rewardedItems);

bool challengeHasUnclaimedReward(const User& user, const std::string& challengeId);

}
