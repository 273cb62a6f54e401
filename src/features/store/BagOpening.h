#pragma once
#include "features/store/OpenMysteryRewards.h"
#include "features/store/RewardServiceApi.h"
#include "ui/views/InputLockManager.h"

namespace Game {

// From the tap on a bag to its first card. A member of each view that opens bags: touches are kept away while the
// server is asked, and never longer than the view lives.
//
//     opening.open("CLAIM_FREE_BAG", {.mysteryBagType = BagType::free, .locationOpened = "main-menu"},
//                  [this] { return boxes->openFreeBronzeMysteryBox(user); });
class BagOpening : public Object {
public:
    using Rewards = std::vector<RewardedItem>;

    // What the player owns before `ask` is noted, so that the window can tell what is new. Resolves when that window is
    // there, with false when the server has found nothing to open: then there is none. A rejection passes through.
    Promise<bool> open(const std::string& lockKey, OpenMysteryRewardsLoadData window,
                       const std::function<Promise<Rewards>()>& ask);
    // The same where the answer may bring grants, which that window claims.
    Promise<bool> open(const std::string& lockKey, OpenMysteryRewardsLoadData window,
                       const std::function<Promise<GrantRewardsResponse>()>& ask);
    bool isUnderWay() const { return underWay; }

private:
    InputLock lock;
    bool underWay = false;
};

// A bag whose things the player has got already, and which comes by itself: they lie side by side, and one tap leads on.
// Resolves when its window has closed or could not be opened; at once when nothing is in it but what the wallet counts,
// which flies there (boxes/WalletFlight.h).
Promise<> showBag(OpenMysteryRewardsLoadData bag);

}
