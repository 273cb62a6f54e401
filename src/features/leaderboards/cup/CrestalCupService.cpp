#include "features/leaderboards/cup/CrestalCupService.h"

#include "core/services/ServiceLocator.h"
#include "features/leaderboards/cup/CrestalCupCommands.h"
#include "models/User.h"

namespace Game {

CrestalCupService::CrestalCupService()
    : connection(getService<ConnectionServiceApi>()), users(getService<UserServiceApi>()) {
    connection.serverProxy()->topic<CrestalCupTopic>();
    EventHub::instance()->subscribe<SidebandDataUpdatedEvent>(this, [this](const SidebandDataUpdatedEvent& event) {
        if (!event.sidebandData || !event.sidebandData->crestalCupUserData) return;
        if (const auto user = users.getUser()) user->crestalCupUserData = event.sidebandData->crestalCupUserData;
        updated.publish({.crestalCupUserData = event.sidebandData->crestalCupUserData});
    });
}

Promise<CrestalCupLeaderboard> CrestalCupService::getCrestalCupLeaderboard(const std::string& crestalCupInstanceId,
                                                                           const std::string& userId) {
    return connection.runCommand<GetCrestalCupLeaderboardCommand>({crestalCupInstanceId, userId})
        .then(this, [](const CrestalCupLeaderboardResult& result) { return result.leaderboard(); });
}
Promise<CrestalCupTournamentTrophies> CrestalCupService::getCrestalCupTournamentTrophies(
    const std::string& userId, const std::string& crestalCupInstanceId) {
    return connection.runCommand<GetCrestalCupTournamentTrophiesCommand>({crestalCupInstanceId, userId});
}
Promise<CrestalCupBattleTrophies> CrestalCupService::getCrestalCupBattleTrophies(
    const std::string& userId, const std::string& crestalCupInstanceId) {
    return connection.runCommand<GetCrestalCupBattleTrophiesCommand>({crestalCupInstanceId, userId});
}
Promise<CrestalCupRewards> CrestalCupService::getCrestalCupRewards(const std::string& crestalCupId,
                                                                   CrestalCupBracket bracket) {
    return connection.runCommand<GetCrestalCupRewardsCommand>({crestalCupId, bracket});
}

const CrestalCupEntry* CrestalCupService::getNextCrestalCupEntryToDisplay() const {
    const auto& completed = player().crestalCupUserData->completedEntries;
    for (auto entry = completed.rbegin(); entry != completed.rend(); ++entry)
        if (getPendingRewardGrant(entry->rewardDefnIds, false)) return &*entry;
    return nullptr;
}

std::shared_ptr<CrestalCupRewardGrant> CrestalCupService::getPendingRewardGrant(
    const std::vector<std::int64_t>& rewardDefnIds, bool checkForBagType) const {
    for (auto& grant : player().rewards->rewardsToClaim) {
        if (grant->reason != GrantReason::crestalCupComplete) continue;
        const auto ofCup = std::dynamic_pointer_cast<CrestalCupRewardGrant>(grant);
        if (!ofCup || !std::ranges::count(rewardDefnIds, ofCup->crestalCupRewardDefn.id)) continue;
        return checkForBagType && !ofCup->crestalCupRewardDefn.hasMysteryBagToClaim() ? nullptr : ofCup;
    }
    return nullptr;
}

}
