#pragma once
#include "features/store/OpenMysteryRewards.h"
#include "features/store/RewardServiceApi.h"
#include "ui/views/InputLockManager.h"
#include "ui/widgets/OwnCurrency.h"

namespace Game {

// Opens a bag: asks the server and shows the window with the cards. Each view that opens bags has one as a member.
// Touches are blocked while the server is asked, but never longer than the view lives.
//
//     opening.open("CLAIM_FREE_BAG", {.mysteryBagType = BagType::free, .locationOpened = "main-menu"},
//                  [this] { return boxes->openFreeBronzeMysteryBox(user); });
class BagOpening : public Object {
public:
    using Rewards = std::vector<RewardedItem>;

    // Notes what the player owns before it calls `ask`, so that the window can show what is new. Resolves with true
    // when that window is open, or with false if the server found nothing to open. If `ask` is rejected, so is this.
    // What only the wallet counts flies there instead, as with `showBag`. When the view has closed before the answer
    // comes, home shows what was in the bag: so `ask` must not end with the view.
    Promise<bool> open(const std::string& lockKey, OpenMysteryRewardsLoadData window,
                       const std::function<Promise<Rewards>()>& ask);
    // The same for an answer that may also bring grants, which the window then claims.
    Promise<bool> open(const std::string& lockKey, OpenMysteryRewardsLoadData window,
                       const std::function<Promise<GrantRewardsResponse>()>& ask);
    bool isUnderWay() const { return underWay; }

private:
    InputLock lock;
    std::optional<HeldGains> heldGains;  // what `ask` brings in several answers is told as one gain
    bool underWay = false;
};

// Shows a bag that opens by itself, with things that the player has got already: they lie side by side, and one tap
// closes it. Resolves when the window has closed or could not be opened. If the bag holds only what the wallet counts,
// there is no window: those things fly to the wallet (boxes/WalletFlight.h), and this resolves at once.
Promise<> showBag(OpenMysteryRewardsLoadData bag);
// The same with a bag that the player opens, to take the things out one by one.
Promise<> showClosedBag(OpenMysteryRewardsLoadData bag);

}
