#pragma once
#include "core/events/EventHub.h"
#include "models/Rewards.h"

namespace Game {

struct RewardSeasonConfig;
struct RewardSeasonUserData;

// The player's progress in the seasons has changed; its records are in RewardSeasonUserData.h. A new subscriber
// gets the latest state.
struct UserRewardSeasonDataUpdatedEvent : EventHubEvent {
    std::shared_ptr<const RewardSeasonUserData> rewardSeason;
};

// The present season, and the one before it.
class RewardSeasonServiceApi {
public:
    virtual ~RewardSeasonServiceApi() = default;

    // When these resolve, the event with the new state has already been queued. If there is nothing to claim, the
    // answer is empty. If a rank is not sold at this price, it stays locked and costs nothing.
    virtual Promise<RewardedItem> claimRewardSeasonItemReward(const std::string& seasonId, int stage,
                                                              bool standard) = 0;
    virtual Promise<> purchaseStageUnlock(const std::string& seasonId, int stage, CurrencyPrice expectedPrice) = 0;

    virtual std::shared_ptr<const RewardSeasonConfig> getConfig(const std::string& seasonId) const = 0;  // or none
    virtual std::shared_ptr<const RewardSeasonConfig> getPreviousRewardSeasonConfig() const = 0;         // or none
    virtual std::optional<Instant> getNextSeasonStartTime() const = 0;
    virtual std::string getPreSeasonHeaderImageUrl() const = 0;  // empty without one
    // Whether the player may buy the pass with some ranks. Not if that would bring more ranks than are left.
    virtual bool isEligibleForBundlePurchase() const = 0;

    // What the pass is worth apart from its rewards; 1 if there is no season.
    virtual float getPinPerkMult() const = 0;      // the pin chest needs so many times fewer pins
    virtual float getOpenBagPerkMult() const = 0;  // a bag opens so many times faster
};
std::shared_ptr<RewardSeasonServiceApi> makeRewardSeasonService();

}
