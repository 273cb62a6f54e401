#include "features/store/BagOpening.h"

#include "account/UserServiceApi.h"
#include "assets/BlueprintPaths.h"
#include "core/Failures.h"
#include "core/services/ServiceLocator.h"
#include "features/store/RewardSums.h"
#include "features/store/boxes/WalletFlight.h"
#include "features/store/rewards/OpenMysteryRewardsModalController.h"
#include "features/store/rewards/RewardAnalytics.h"
#include "models/User.h"
#include "ui/views/UIManager.h"

namespace Game {

Promise<bool> BagOpening::open(const std::string& lockKey, OpenMysteryRewardsLoadData window,
                               const std::function<Promise<Rewards>()>& ask) {
    return open(lockKey, std::move(window), [&ask] {
        return ask().then([](const Rewards& rewards) { return GrantRewardsResponse{{}, rewards}; });
    });
}

Promise<bool> BagOpening::open(const std::string& lockKey, OpenMysteryRewardsLoadData window,
                               const std::function<Promise<GrantRewardsResponse>()>& ask) {
    if (std::exchange(underWay, true)) return Promise<bool>::rejected(NonFatalException("a bag is being opened"));
    lock = InputLock(lockKey);
    const auto user = getService<UserServiceApi>().getUser();
    if (user && user->inventory) window.previousUserClubAndBallIds = user->inventory->getExistingClubAndBallIds();
    return ask()
        .then(this,
              [window](const GrantRewardsResponse& given) {
                  if (given.rewardedItems.empty() && given.rewardsToClaim.empty())
                      return Promise<bool>::resolved(false);
                  OpenMysteryRewardsLoadData opened = window;
                  opened.rewardedItems = given.rewardedItems;
                  opened.rewardGrants = given.rewardsToClaim;
                  return UIManager::instance()
                      ->loadViewIntoLayer(BlueprintPaths::OpenMysteryRewardsModal, LayerType::Popups, std::move(opened))
                      .then([](const Ref<UIView>&) { return true; });
              })
        .finally(this, [this] {
            underWay = false;
            lock.release();
        });
}

// The window has no promise of its own: it is closed when it has left its layer.
Promise<> showBag(OpenMysteryRewardsLoadData bag) {
    if (bag.rewardedItems.empty()) return Promise<>::resolved();
    RewardedItem all;
    for (auto& item : bag.rewardedItems) aggregateRewardedItem(all, item);
    if (isForWallet(all)) {
        tellClaimedRewards(bag, all);
        flyToWallet(all);
        return Promise<>::resolved();
    }
    const Promise<> closed("a bag is open");
    const auto end = [closed] { closed.resolveIfPending(); };
    UIManager::instance()
        ->loadViewIntoLayer(BlueprintPaths::OpenMysteryRewardsModal, LayerType::Popups, std::move(bag))
        .then(detached([end](const Ref<UIView>& window) {
            auto* bag = dynamic_cast<OpenMysteryRewardsModalController*>(window.get());
            if (!bag) return end();
            bag->layer->onViewDidHide.subscribe(bag, [end, bag](UIView* hidden) {
                if (hidden == bag) end();
            });
            bag->showAll();
        }))
        .catchError(detached([end](const Failure&) { end(); }));
    return closed;
}

}
