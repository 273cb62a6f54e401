#pragma once
#include "models/Rewards.h"
#include "server/GameServer.h"

namespace Game {

// Gives the player what a reward promises: coins, gems, balls, pins, and cards drawn from the clubs of his tours. What
// he has now goes beside the answer; the result says what he got.
RewardedItem giveReward(ServerCall& call, const BagRewardPreview::RewardDefn& promised);

}
