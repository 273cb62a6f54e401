#pragma once
#include "features/store/server/Rewards.h"

namespace Game {

// Enough to found a club. The player is a Phone, or another one of a test.
template <class Player>
void giveGems(Player& player) {
    player.asServer([](ServerCall& call) {
        Reward gems;
        gems.things.premium = 100;
        giveReward(call, gems);
    });
}

}
