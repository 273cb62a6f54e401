#pragma once
#include "features/leaderboards/CrestalCupUserData.h"
#include "features/leaderboards/server/CupGroup.h"

namespace Game {

std::vector<BagRewardPreview::RewardDefn> cupPrizes(const CupPlan& plan, CrestalCupType part,
                                                    CrestalCupBracket bracket);

// Adds a grant for each part of the cup in which the player has a place, and its id to the cup's entry.
void grantCupPrizes(ServerCall& call, const CupPlan& plan, const CupGroup& group, const CupGroup::Player& player,
                    CrestalCupEntry& ended);

}
