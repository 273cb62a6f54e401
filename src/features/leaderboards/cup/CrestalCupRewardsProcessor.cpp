#include "features/leaderboards/cup/CrestalCupRewardsProcessor.h"

#include "account/UserServiceApi.h"
#include "assets/BlueprintPaths.h"
#include "core/services/ServiceLocator.h"
#include "features/leaderboards/CrestalCupResult.h"
#include "features/leaderboards/CrestalCupServiceApi.h"
#include "features/store/BagOpening.h"
#include "models/User.h"
#include "ui/views/AwaitedScreen.h"
#include "ui/views/FlowManager.h"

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
        .then(flow, [claimed] { return showBag(claimed->bag); });
}

}

Promise<> CrestalCupRewardsProcessor::processAllCrestalCupRewards() {
    FlowManager* flow = FlowManager::instance();
    return processRewards(flow, CrestalCupType::BATTLE)
        .then(flow, [flow] { return processRewards(flow, CrestalCupType::TOURNAMENT); })
        .then(flow, [flow] { return processRewards(flow, CrestalCupType::OVERALL); });
}

}
