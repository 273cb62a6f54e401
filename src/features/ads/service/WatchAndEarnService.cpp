#include "features/ads/service/WatchAndEarnService.h"

#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "features/ads/WatchAndEarnUserData.h"
#include "models/GameDataServiceApi.h"

namespace Game {

WatchAndEarnService::WatchAndEarnService() : connection(getService<ConnectionServiceApi>()) {
    hear<GlobalGameDataEvent>(this, [this](const GlobalGameDataEvent& event) {
        if (!event.globalGameData) return;
        for (auto& each : event.globalGameData->wtoePlacements)
            placementCooldowns[each.placement] = each.cooldownTimeInSeconds;
    });
    hear<SidebandDataUpdatedEvent>(this, [this](const SidebandDataUpdatedEvent& event) {
        const auto user = getService<UserServiceApi>().getUser();
        if (!user || !event.sidebandData || !event.sidebandData->watchAndEarnUserData) return;
        user->watchAndEarnUserData = event.sidebandData->watchAndEarnUserData;
        changed.publish({});
    });
}

Promise<RewardedItem> WatchAndEarnService::claimWatchAndEarnReward(const std::string& placement,
                                                                   Instant userStartedAdTime) {
    return connection.runCommand<ClaimWatchAndEarnRewardCommand>({placement, userStartedAdTime})
        .then(this, [](const ClaimWatchAndEarnRewardCommand::Result& result) {
            if (!result.response) throw std::runtime_error("the server knows no film that is to be paid");
            return result.response->rewardedItem;
        });
}

std::int64_t WatchAndEarnService::getTimeoutForPlacement(const std::string& placement) const {
    const auto known = placementCooldowns.find(placement);
    return known == placementCooldowns.end() ? usualCooldown : known->second;
}

}
