#pragma once
#include <functional>

#include "core/events/EventHub.h"
#include "engine/async/Promise.h"
#include "models/Rewards.h"

namespace Game {

using namespace engine;

// How a film has ended that was shown to the player for a reward.
struct AdResult {
    // USER_SEEN earns the reward. So does REWARD_FOLLOWS, but the server has not heard of it yet: it comes by itself.
    enum class ResultCode { USER_SEEN, USER_CANCELLED, USER_CLICKED_THROUGH, AD_ERROR, REWARD_FOLLOWS };
    std::string placementName;
    ResultCode resultCode{};
};

// Films that players may watch for a reward. A placement is the name of the place where they are offered.
class AdvertisingServiceApi {
public:
    virtual ~AdvertisingServiceApi() = default;
    virtual Promise<AdResult> showRewardAd(const std::string& placement) = 0;
    virtual Promise<bool> isRewardAdReady(const std::string& placement) = 0;
    virtual bool validate() = 0;  // whether films can be shown at all
    // The callback runs whenever that may have changed. It ends with its owner.
    virtual void registerCallback(Object* owner, std::function<void()> callback) = 0;
};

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
