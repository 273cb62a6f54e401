#pragma once
#include "models/User.h"

namespace Game {

// Adds the second to the first. In definitions, each pack is listed once; in given rewards, equal cards become one
// pack. Things without an amount, such as unlocks, are left out.
void aggregateRewardedItem(RewardItem& aggregated, const RewardItem& item);
void aggregateRewardedItem(RewardedItem& aggregated, const RewardedItem& item);
RewardedItem sumOf(const std::vector<RewardedItem>& items);

// How many lines they take when they are shown together.
int getNumberOfRewards(const std::vector<RewardItem>& rewardItems);
int getNumberOfRewarded(const std::vector<RewardedItem>& rewardedItems);

bool challengeHasUnclaimedReward(const User& user, const std::string& challengeId);

}
