/*
 * Leads the player from the end of a cup to its prizes. From the grants still to claim it gathers
 * those for completed cups, picks the one whose page is to show, and opens that page over home.
 * Once that promise resolves, it claims all gathered grants in one call and puts what came back
 * into one bag for showBag. A rejection at one step keeps the later ones from running.
 */
#include "features/leaderboards/cup/CrestalCupRewardsProcessor.h"

#include "account/UserServiceApi.h"
#include "assets/BlueprintPaths.h"
#include "core/services/ServiceLocator.h"
#include "features/leaderboards/CrestalCupResult.h"
#include "features/leaderboards/CrestalCupServiceApi.h"
#include "features/store/BagOpening.h"
#include "models/User.h"
#include "ui/views/UIManager.h"
#include "ui/views/WindowOver.h"

namespace Game {

namespace {

// Whatever is neither a battle grant nor a tournament grant counts as the whole cup, a plain
// CrestalCupRewardGrant too.
CrestalCupType partOf(const CrestalCupRewardGrant& grant) {
    if (dynamic_cast<const CrestalCupBattleRewardGrant*>(&grant)) return CrestalCupType::BATTLE;
    if (dynamic_cast<const CrestalCupTournamentRewardGrant*>(&grant)) return CrestalCupType::TOURNAMENT;
    return CrestalCupType::OVERALL;
}

}

// Shows the page of the whole cup, which has both parts on it. Without a place there, the page of one part serves.
Promise<> CrestalCupRewardsProcessor::processAllCrestalCupRewards(UIView& home) {
    const auto user = getService<UserServiceApi>().getUser();
    const CrestalCupEntry* cup = getService<CrestalCupServiceApi>().getNextCrestalCupEntryToDisplay();
    if (!user || !user->rewards || !cup) return Promise<>::resolved();
    std::vector<std::int64_t> ids;
    std::shared_ptr<CrestalCupRewardGrant> shown;
    for (auto& grant : user->rewards->rewardsToClaim) {
        const auto ofCup = std::dynamic_pointer_cast<CrestalCupRewardGrant>(grant);
        if (!ofCup || ofCup->reason != GrantReason::crestalCupComplete) continue;
        ids.push_back(ofCup->grantId);  // also from an older cup that nobody has collected
        const bool isOfCup = std::ranges::count(cup->rewardDefnIds, ofCup->crestalCupRewardDefn.id) > 0;
        // The first grant of this cup is taken, and only one for the whole cup replaces it:
        // battle, overall, tournament in that order ends with overall, battle then tournament with
        // battle.
        if (isOfCup && (!shown || partOf(*ofCup) == CrestalCupType::OVERALL)) shown = ofCup;
    }
    if (!shown) return Promise<>::resolved();
    auto* interface = UIManager::instance();
    return openOver(home, BlueprintPaths::CrestalCupEndingModal, CrestalCupEndingLoadData{{}, partOf(*shown), shown})
        .then(interface,
              [ids] {
                  return getService<RewardServiceApi>().claimGlobalRewardGrants(ids, GrantReason::crestalCupComplete);
              })
        .then(interface,
              [shown, owned = user->inventory ? user->inventory->getExistingClubAndBallIds()
                                              : std::set<std::string>()](const std::vector<ClaimedRewardGrant>& given) {
                  // owned was read while the chain was being built, before the claim, so it holds
                  // the inventory as it was without these prizes.
                  OpenMysteryRewardsLoadData bag{.mysteryBagType = shown->crestalCupRewardDefn.clubBagType,
                                                 .previousUserClubAndBallIds = owned,
                                                 .locationOpened = "crestal cup",
                                                 .rewardSource = "crestal cup"};
                  for (auto& each : given) bag.rewardedItems.push_back(each.rewardedItem);
                  return showBag(std::move(bag));
              });
}

}
