#pragma once
#include "core/events/EventHub.h"
#include "models/Rewards.h"

namespace Game {

// `User::watchAndEarnUserData` has changed. A new subscriber hears it at once.
struct WatchAndEarnDataUpdatedEvent : EventHubEvent {};

// What a film that was seen to its end is worth.
class WatchAndEarnServiceApi {
public:
    virtual ~WatchAndEarnServiceApi() = default;
    // `userStartedAdTime`: just before the film was asked for.
    virtual Promise<RewardedItem> claimWatchAndEarnReward(const std::string& placement, Instant userStartedAdTime) = 0;
    virtual bool isPlacementSupported(const std::string& placement) const = 0;  // there is a reward for it
};

}
