#pragma once
#include "core/events/EventHub.h"
#include "models/Rewards.h"

namespace Game {

// `User::watchAndEarnUserData` has changed. A new subscriber hears it at once.
struct WatchAndEarnDataUpdatedEvent : EventHubEvent {};

// Claims the rewards for films that were seen to the end.
class WatchAndEarnServiceApi {
public:
    virtual ~WatchAndEarnServiceApi() = default;
    // `userStartedAdTime`: the time just before the film was asked for.
    virtual Promise<RewardedItem> claimWatchAndEarnReward(const std::string& placement, Instant userStartedAdTime) = 0;
    virtual bool isPlacementSupported(const std::string& placement) const = 0;  // whether it has a reward
};

}
