/*
 * Opens reward bags and picks how the player gets to see the contents. BagOpening::open asks the
 * server first, then leaves the bag to home, lets the wallet tell it, or loads the window. The
 * free functions below it show bags whose contents are already known, and their promise lasts
 * until the window is gone. Both ways try the wallet before they load a window.
 */
#include "features/store/BagOpening.h"

#include "account/UserServiceApi.h"
#include "core/Failures.h"
#include "core/services/ServiceLocator.h"
#include "features/store/LateBag.h"
#include "features/store/RewardSums.h"
#include "features/store/boxes/WalletFlight.h"
#include "features/store/rewards/OpenMysteryRewardsModalController.h"
#include "features/store/rewards/RewardAnalytics.h"
#include "models/User.h"
#include "ui/views/UIManager.h"

namespace Game {

// True if the wallet has told it all, and no window is needed.
static bool isToldByWallet(const OpenMysteryRewardsLoadData& bag) {
    // A true result has effects: the rewards have been reported and sent flying. So ask once for
    // each bag. Grants rule the wallet out, because the window has to claim them.
    const RewardedItem all = sumOf(bag.rewardedItems);
    if (!bag.rewardGrants.empty() || !isForWallet(all)) return false;
    tellClaimedRewards(bag, all);
    flyToWallet(all);
    return true;
}

Promise<bool> BagOpening::open(const std::string& lockKey, OpenMysteryRewardsLoadData window,
                               const std::function<Promise<Rewards>()>& ask) {
    // Holding ask by reference works only because the other overload calls it before it returns.
    // The type returned by the lambda selects that overload.
    return open(lockKey, std::move(window), [&ask] {
        return ask().then([](const Rewards& rewards) { return GrantRewardsResponse{{}, rewards}; });
    });
}

Promise<bool> BagOpening::open(const std::string& lockKey, OpenMysteryRewardsLoadData window,
                               const std::function<Promise<GrantRewardsResponse>()>& ask) {
    // A second call is turned away before it touches the lock or the held gains, and it never
    // reaches the finally below, so the first opening keeps its state.
    if (std::exchange(underWay, true)) return Promise<bool>::rejected(NonFatalException("a bag is being opened"));
    lock = InputLock(lockKey);
    heldGains.emplace();
    // Read before ask, since the answer may already have added the new items to the inventory.
    window.previousUserClubAndBallIds = player().inventory->getExistingClubAndBallIds();
    return ask()
        .then(detached([window, asker = Asker(this)](const GrantRewardsResponse& given) {
            OpenMysteryRewardsLoadData opened = window;
            opened.rewardedItems = given.rewardedItems;
            opened.rewardGrants = given.rewardsToClaim;
            // Asked even for an empty bag. On a no, shows has already passed the bag on to home.
            const bool isLeftToHome = !asker.shows(opened);
            if (given.rewardedItems.empty() && given.rewardsToClaim.empty()) return Promise<bool>::resolved(false);
            // The order matters: a bag left to home must not reach isToldByWallet, which would
            // tell the same gains again.
            if (isLeftToHome || isToldByWallet(opened)) return Promise<bool>::resolved(true);
            return loadWindow(openMysteryRewardsModal, std::move(opened)).then([](const Ref<UIView>&) { return true; });
        }))
        .finally(this, [this] {
            // Runs after success and failure alike. On success the window has loaded by then, so
            // touches stay blocked until it is there.
            underWay = false;
            heldGains.reset();
            lock.release();
        });
}

// The window has no promise of its own: it is closed when it has left its layer.
enum class Opens { ByItself, ByTaps };
static Promise<> show(OpenMysteryRewardsLoadData bag, Opens opens) {
    if (bag.rewardedItems.empty() || isToldByWallet(bag)) return Promise<>::resolved();
    const Promise<> closed("a bag is open");
    // Several paths can end the wait, so a promise that is already resolved must be tolerated.
    const auto end = [closed] { closed.resolveIfPending(); };
    loadWindow(openMysteryRewardsModal, std::move(bag))
        .then(detached([end, opens](const Ref<UIView>& window) {
            auto* bag = dynamic_cast<OpenMysteryRewardsModalController*>(window.get());
            // Without the expected controller nothing would report the closing, and the caller
            // would wait forever.
            if (!bag) return end();
            // The layer reports other views too, hence the comparison with this bag.
            bag->layer->onViewDidHide.subscribe(bag, [end, bag](UIView* hidden) {
                if (hidden == bag) end();
            });
            if (opens == Opens::ByItself) bag->showAll();
        }))
        .catchError(detached([end](const Failure&) { end(); }));
    return closed;
}

Promise<> showBag(OpenMysteryRewardsLoadData bag) { return show(std::move(bag), Opens::ByItself); }
Promise<> showClosedBag(OpenMysteryRewardsLoadData bag) { return show(std::move(bag), Opens::ByTaps); }

}
