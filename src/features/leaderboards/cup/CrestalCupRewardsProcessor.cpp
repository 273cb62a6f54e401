#include "features/leaderboards/cup/CrestalCupRewardsProcessor.h"

#include "account/UserServiceApi.h"
#include "app/FlowManager.h"
#include "assets/BlueprintPaths.h"
#include "core/services/ServiceLocator.h"
#include "features/leaderboards/CrestalCupResult.h"
#include "features/leaderboards/CrestalCupServiceApi.h"
#include "features/store/OpenMysteryRewards.h"
#include "features/store/RewardServiceApi.h"
#include "models/User.h"
#include "ui/views/AwaitedScreen.h"

namespace Game {

namespace {

struct ClaimedPart {
    CrestalCupType part;
    std::shared_ptr<CrestalCupRewardGrant> grantToShow;
    OpenMysteryRewardsLoadData bag;
};
using ClaimedPartPointer = std::shared_ptr<ClaimedPart>;

// The parts come first, so that what is left belongs to the whole.
bool isOf(const CrestalCupRewardGrant& grant, CrestalCupType part) {
    if (part == CrestalCupType::BATTLE) return dynamic_cast<const CrestalCupBattleRewardGrant*>(&grant);
    if (part == CrestalCupType::TOURNAMENT) return dynamic_cast<const CrestalCupTournamentRewardGrant*>(&grant);
    return true;
}

Promise<> openBag(FlowManager* flow, const ClaimedPartPointer& claimed) {
    if (claimed->bag.rewardedItems.empty()) return Promise<>::resolved();
    const Promise<> seen("the bag of a cup");
    UIManager::instance()
        ->loadViewIntoLayer(BlueprintPaths::OpenMysteryRewardsModal, LayerType::Popups, claimed->bag)
        .then(flow,
              [seen](const Ref<UIView>& view) {
                  view->layer->onViewDidHide.subscribe(view.get(), [seen, view](UIView* hidden) {
                      if (hidden == view.get() && seen.isPending()) seen.resolve();
                  });
              })
        .catchError(flow, [seen](const Failure&) { seen.resolve(); });
    return seen;
}

Promise<> processRewards(FlowManager* flow, CrestalCupType part) {
    const auto user = getService<UserServiceApi>().getUser();
    const CrestalCupEntry* cup = getService<CrestalCupServiceApi>().getNextCrestalCupEntryToDisplay();
    if (!user || !cup) return Promise<>::resolved();
    const auto claimed = std::make_shared<ClaimedPart>(ClaimedPart{part});
    std::vector<std::int64_t> ids;
    for (auto& grant : user->rewards->rewardsToClaim) {
        const auto ofCup = std::dynamic_pointer_cast<CrestalCupRewardGrant>(grant);
        if (!ofCup || ofCup->reason != GrantReason::crestalCupComplete || !isOf(*ofCup, part)) continue;
        ids.push_back(ofCup->grantId);
        const bool isOfCup = std::ranges::count(cup->rewardDefnIds, ofCup->crestalCupRewardDefn.id) > 0;
        if (isOfCup && !claimed->grantToShow) claimed->grantToShow = ofCup;
    }
    if (!claimed->grantToShow) return Promise<>::resolved();
    claimed->bag.mysteryBagType = claimed->grantToShow->crestalCupRewardDefn.clubBagType;
    if (user->inventory) claimed->bag.previousUserClubAndBallIds = user->inventory->getExistingClubAndBallIds();
    claimed->bag.locationOpened = claimed->bag.rewardSource = "crestal cup";
    return getService<RewardServiceApi>()
        .claimGlobalRewardGrants(ids, GrantReason::crestalCupComplete)
        .then(flow,
              [claimed](const std::vector<ClaimedRewardGrant>& given) {
                  for (auto& each : given)
                      if (each.grantId == claimed->grantToShow->grantId)
                          claimed->bag.rewardedItems.push_back(each.rewardedItem);
                  return openAwaited(BlueprintPaths::CrestalCupEndingModal, LayerType::Screen,
                                     CrestalCupEndingLoadData{{}, claimed->part, claimed->grantToShow});
              })
        .then(flow, [flow, claimed] { return openBag(flow, claimed); });
}

}

Promise<> CrestalCupRewardsProcessor::processAllCrestalCupRewards() {
    FlowManager* flow = FlowManager::instance();
    return processRewards(flow, CrestalCupType::BATTLE)
        .then(flow, [flow] { return processRewards(flow, CrestalCupType::TOURNAMENT); })
        .then(flow, [flow] { return processRewards(flow, CrestalCupType::OVERALL); });
}

}
