#pragma once
#include "engine/async/Promise.h"
#include "models/RewardGrants.h"
#include "ui/views/UIManager.h"

namespace Game {

// Collects what the player has won in battles: from the grant that the server keeps to the opened bag.
class BattleRewardsProcessor {
public:
    using Grant = std::shared_ptr<const BattleRewardGrant>;

    // Called when the game starts, for battles whose end the player has not seen. Resolves when the player has seen
    // everything. Rejected when the claim has failed: then the grants still wait.
    static Promise<> processRewards();
    // The same for a player who comes home from elsewhere (MenuEntries::Result).
    static std::vector<std::string> waitingAtHome();
    static Promise<> tellAtHome(UIView& home);
    // Leads to the end of the battle that waits to be seen. False when there is none.
    static Promise<bool> processRewardsForEventEndFlow();

    // Claims all `grants`, and opens the bag of `shown`, or one with everything when there is no `shown`. One claim
    // runs at a time: a call meanwhile does nothing. Settled as above.
    static Promise<> collect(const std::vector<Grant>& grants, const Grant& shown);
    // Shows what the grant has brought the player in the cup, if it counts there. Else it shows how the coins that were
    // collected last have moved the player in the league. Never rejected.
    static Promise<> showClimb(const Grant& grant, LayerType layer);
};

}
