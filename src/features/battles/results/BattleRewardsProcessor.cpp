#include "features/battles/results/BattleRewardsProcessor.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "features/battles/BattleScreens.h"
#include "features/battles/windows/BattleWindows.h"
#include "features/equipment/CourseMasteryServiceApi.h"
#include "features/equipment/MasteryPinRules.h"
#include "features/leaderboards/CrestalCupWindows.h"
#include "features/leaderboards/LeaderboardMatchEndProcessor.h"
#include "features/store/LateBag.h"
#include "features/store/RewardServiceApi.h"
#include "models/User.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/FlowManager.h"
#include "ui/views/WindowOver.h"

namespace Game {

namespace {

struct BattleClaims {
    Ref<FlowManager> game;  // whose claim is under way: a soft restart ends it
    LeaderboardTrackingInfo told;
};

std::vector<BattleRewardsProcessor::Grant> waitingGrants() {
    std::vector<BattleRewardsProcessor::Grant> waiting;
    for (const auto& grant : player().rewards->rewardsToClaim)
        if (auto battle = std::dynamic_pointer_cast<BattleRewardGrant>(grant)) waiting.push_back(std::move(battle));
    return waiting;
}

// The grant of the battle that ended last, if its entry is known.
BattleRewardsProcessor::Grant grantToShow() {
    const auto& service = getService<BattleServiceApi>();
    const auto entry = service.getNextBattleStandingsToDisplay();
    return entry ? service.getPendingRewardGrant(entry->rewardDefnId, false) : nullptr;
}

EventResultsLoadData resultsOf(const BattleRewardGrant& grant) {
    const BattleRewardDefn& won = grant.battleRewardDefn;
    EventResultsLoadData window{.winnerUserId = won.isFinalStage ? won.winnerUserId : ""};
    if (won.place > 0) window.usersRank = won.place;
    window.isLastStage = won.isFinalStage;
    window.stageCount = won.stageCount;
    window.battleId = won.battleId;
    window.bagTypeToClaim = won.clubBagType;
    window.coinsToClaim = grant.rewardItem.virtualCoins;
    return window;
}

// Opens as a screen, since there is nothing behind it. When it cannot be shown, the game goes on without it.
Promise<> showBattleResults(FlowManager* flow, const BattleRewardGrant& grant) {
    const Promise<> seen("the results of a battle");
    EventResultsLoadData window = resultsOf(grant);
    window.dismissPromise = seen;
    flow->loadFrontEndScreen(battleEventResultsModal, window, battleStageLoadingScreen).catchError(flow, [seen] {
        seen.resolveIfPending();
    });
    return seen;
}

// A bag with what was claimed: all of it, or the prize of the battle whose result was shown.
OpenMysteryRewardsLoadData bagOf(const std::vector<ClaimedRewardGrant>& given,
                                 const BattleRewardsProcessor::Grant& shown, const std::set<std::string>& ownedBefore) {
    OpenMysteryRewardsLoadData bag;
    for (const auto& each : given) {
        if (shown && each.grantId != shown->grantId) continue;
        RewardedItem item = each.rewardedItem;
        if (const auto pin = PinOfReward::take(item))
            getService<CourseMasteryServiceApi>().displayMasteryPinPaid(*pin, {item});
        if (item.getNumberOfRewards() < 1) continue;
        World::current().part<BattleClaims>().told.coins += int(item.virtualCoins);
        bag.rewardedItems.push_back(std::move(item));
    }
    if (shown) bag.mysteryBagType = shown->battleRewardDefn.clubBagType;
    bag.previousUserClubAndBallIds = ownedBefore;
    bag.locationOpened = bag.rewardSource = "battle";
    return bag;
}

}

Promise<> BattleRewardsProcessor::collect(const std::vector<Grant>& grants, const Grant& shown) {
    FlowManager* flow = FlowManager::instance();
    auto& claims = World::current().part<BattleClaims>();
    if (grants.empty() || !flow || claims.game) return Promise<>::resolved();
    claims.game = flow;
    claims.told = {};
    std::vector<std::int64_t> ids;
    for (const Grant& grant : grants) ids.push_back(grant->grantId);
    return showOnceWon(getService<RewardServiceApi>()
                           .claimGlobalRewardGrants(ids, GrantReason::battleComplete)
                           .finally(flow, [] { World::current().part<BattleClaims>().game = nullptr; })
                           .then(flow, [shown, ownedBefore = player().inventory->getExistingClubAndBallIds()](
                                           const std::vector<ClaimedRewardGrant>& given) {
                               return bagOf(given, shown, ownedBefore);
                           }));
}

Promise<> BattleRewardsProcessor::showClimb(const Grant& grant, LayerType layer) {
    using namespace LeaderboardMatchEndProcessor;
    const LeaderboardTrackingInfo added = std::exchange(World::current().part<BattleClaims>().told, {});
    return hasCupResult(grant) ? showCupResult(grant, added)
                               : processEndMatchResults(added, FriendsRanking::LeftOut, layer);
}

// Once the player has seen the result of `shown`.
static Promise<> collectAll(const Promise<>& seen, const BattleRewardsProcessor::Grant& shown, LayerType layer) {
    FlowManager* flow = FlowManager::instance();
    return seen
        .then(flow, [waiting = waitingGrants(), shown] { return BattleRewardsProcessor::collect(waiting, shown); })
        .then(flow, [shown, layer] { return BattleRewardsProcessor::showClimb(shown, layer); });
}

Promise<> BattleRewardsProcessor::processRewards() {
    FlowManager* flow = FlowManager::instance();
    if (waitingGrants().empty() || !flow) return Promise<>::resolved();
    const Grant shown = grantToShow();
    return collectAll(shown ? showBattleResults(flow, *shown) : Promise<>::resolved(), shown, LayerType::Screen);
}

std::vector<std::string> BattleRewardsProcessor::waitingAtHome() {
    const Grant grant = grantToShow();
    return grant ? std::vector{std::to_string(grant->grantId)} : std::vector<std::string>();
}

Promise<> BattleRewardsProcessor::tellAtHome(UIView& home) {
    const Grant shown = grantToShow();
    if (!shown) return Promise<>::resolved();
    return collectAll(openOver(home, battleEventResultsModal, resultsOf(*shown)), shown, LayerType::Popups)
        .catchError(tellFailure);
}

Promise<bool> BattleRewardsProcessor::processRewardsForEventEndFlow() {
    const Grant shown = grantToShow();
    if (!shown) return Promise<bool>::resolved(false);
    const BattleRewardDefn& won = shown->battleRewardDefn;
    const BattleEventEndFlowLoadData end{.battleId = won.battleId,
                                         .bagTypeToClaim = won.clubBagType,
                                         .stageCount = won.stageCount,
                                         .isLastStage = won.isFinalStage};
    return FlowManager::instance()->loadFrontEndScreen(battleEventEndFlow, end, battleStageLoadingScreen).then([] {
        return true;
    });
}

}
