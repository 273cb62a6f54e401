#pragma once
#include "core/events/EventHub.h"
#include "models/Rewards.h"

namespace Game {

struct RewardSeasonConfig;
struct RewardSeasonUserData;

// The player's way through the seasons has changed; RewardSeasonUserData.h has its records. A new subscriber hears the
// latest one.
struct UserRewardSeasonDataUpdatedEvent : EventHubEvent {
    std::shared_ptr<const RewardSeasonUserData> rewardSeason;
};

// The season that runs, and the one before it.
class RewardSeasonServiceApi {
public:
    virtual ~RewardSeasonServiceApi() = default;

    // When these resolve, the event that follows from them is on its way already. Without anything to claim, nothing is
    // in the answer; a rank that cannot be had at this price stays closed, and costs nothing.
    virtual Promise<RewardedItem> claimRewardSeasonItemReward(const std::string& seasonId, int stage,
                                                              bool standard) = 0;
    virtual Promise<> purchaseStageUnlock(const std::string& seasonId, int stage, CurrencyPrice expectedPrice) = 0;

    virtual std::shared_ptr<const RewardSeasonConfig> getConfig(const std::string& seasonId) const = 0;  // or none
    virtual std::shared_ptr<const RewardSeasonConfig> getPreviousRewardSeasonConfig() const = 0;         // likewise
    virtual std::optional<Instant> getNextSeasonStartTime() const = 0;
    virtual std::string getPreSeasonHeaderImageUrl() const = 0;  // empty without one
    // The pass with some ranks: not for who would get more of them than there are.
    virtual bool isEligibleForBundlePurchase() const = 0;

    // What the pass is worth beside its rewards; 1 when there is no season.
    virtual float getPinPerkMult() const = 0;      // the pin chest needs so many times fewer pins
    virtual float getOpenBagPerkMult() const = 0;  // a bag opens so many times faster
};

}
