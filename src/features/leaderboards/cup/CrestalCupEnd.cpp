#include "features/leaderboards/cup/CrestalCupEnd.h"

#include "core/services/ServiceLocator.h"
#include "features/leaderboards/CrestalCupServiceApi.h"
#include "features/leaderboards/cup/CrestalCupRewardsProcessor.h"
#include "ui/modals/TellFailure.h"

namespace Game {

namespace {
struct LastCrestalCupSeen {  // whose end was told in this run of the game
    std::string id;
};
}

static std::shared_ptr<CrestalCupRewardGrant> nextGrant() {
    const auto& cups = getService<CrestalCupServiceApi>();
    const CrestalCupEntry* entry = cups.getNextCrestalCupEntryToDisplay();
    return entry ? cups.getPendingRewardGrant(entry->rewardDefnIds, false) : nullptr;
}

std::vector<std::string> CrestalCupEnd::waiting() {
    const auto grant = nextGrant();
    return grant ? std::vector{std::to_string(grant->grantId)} : std::vector<std::string>();
}

Promise<> CrestalCupEnd::show(UIView& home, const std::string& grantId) {
    const auto grant = nextGrant();
    if (!grant || std::to_string(grant->grantId) != grantId) return Promise<>::resolved();
    using namespace CrestalCupRewardsProcessor;
    const std::string& cupId = grant->crestalCupRewardDefn.crestalCupId;
    const bool isTold = std::exchange(World::current().part<LastCrestalCupSeen>().id, cupId) == cupId;
    return processAllCrestalCupRewards(home, isTold ? First::Results : First::Notice).catchError(tellFailure);
}

}
