#pragma once
#include "models/CourseConfig.h"
#include "models/RewardGrants.h"

namespace Game {

// The coins that the winner of a match gets when there is no slot left for the bag. A bag holds about a fee in coins,
// and cards. With less than half of the fee, other modes would pay more than twice as much.
inline int coinsInsteadOfBag(const H2HConfigItem& tour) { return tour.coinCost * 3 / 5; }

// What a match has paid besides, with all that pins have added.
inline int coinsWithoutBag(const H2HMatchRewardGrant& grant, const H2HConfigItem& tour) {
    using Award = h2HRewardsDefn::MysteryBagAwardType;
    const bool isBagPaidOut = grant.h2HRewardsDefn.mysteryBagAwardType == Award::NONE_MAXED_OUT;
    return grant.rewardItem.virtualCoins - (isBagPaidOut ? coinsInsteadOfBag(tour) : 0);
}

}
