/*
 * Claims the reward for a seen film from the server, keeps the cooldowns that the global game data
 * gives for placements, and announces changes of the player's film record.
 */
#include "features/ads/service/WatchAndEarnService.h"

#include "account/KeepRecord.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "features/ads/WatchAndEarnUserData.h"
#include "models/GameDataServiceApi.h"

namespace Game {

WatchAndEarnService::WatchAndEarnService() : connection(getService<ConnectionServiceApi>()) {
    hear<GlobalGameDataEvent>(this, [this](const GlobalGameDataEvent& event) {
        if (!event.globalGameData) return;
        // Adds or overwrites entries and removes none, so a placement that newer data leaves out
        // keeps its last cooldown.
        for (auto& each : event.globalGameData->wtoePlacements)
            placementCooldowns[each.placement] = each.cooldownTimeInSeconds;
    });
    keepRecord(this, &User::watchAndEarnUserData, [this] { changed.publish({}); });
}

Promise<RewardedItem> WatchAndEarnService::claimWatchAndEarnReward(const std::string& placement,
                                                                   Instant userStartedAdTime) {
    return connection.runCommand<ClaimWatchAndEarnRewardCommand>({placement, userStartedAdTime})
        .then(this, [](const ClaimWatchAndEarnRewardCommand::Result& result) {
            // An answer without a response is a valid one, so it is turned into a failure of the
            // returned promise here.
            if (!result.response) throw std::runtime_error("the server knows no film that is to be paid");
            return result.response->rewardedItem;
        });
}

std::int64_t WatchAndEarnService::getTimeoutForPlacement(const std::string& placement) const {
    const auto known = placementCooldowns.find(placement);
    // A placement the data has not named gets usualCooldown, 28800 s or 8 hours.
    return known == placementCooldowns.end() ? usualCooldown : known->second;
}

}
