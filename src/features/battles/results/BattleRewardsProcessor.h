#pragma once
#include "engine/async/Promise.h"
#include "models/RewardGrants.h"
#include "ui/views/UIManager.h"

namespace Game {

// What battles have brought the player, from the grant that the server keeps to the bag in his hands.
class BattleRewardsProcessor {
public:
    using Grant = std::shared_ptr<const BattleRewardGrant>;

    // When the game starts: of battles whose end he has not seen. Resolves when he has seen it all; rejected when the
    // claim failed: then the grants still wait.
    static Promise<> processRewards();
    // Leads to the end of the battle that waits to be seen. False when there is none.
    static Promise<bool> processRewardsForEventEndFlow();

    // Claims all of them, and opens the bag of the one that is shown, or of all. One claim at a time; who comes meanwhile
    // has nothing to do. Settled as above.
    static Promise<> collect(const std::vector<Grant>& grants, const Grant& shown);
    // What the grant has brought him in the cup, if it counts there; else how the coins that were collected last have
    // moved him in his league. Never rejected.
    static Promise<> showClimb(const Grant& grant, LayerType layer);
};

}
