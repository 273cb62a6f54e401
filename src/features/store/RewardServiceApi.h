#pragma once
#include "core/events/EventHub.h"
#include "models/RewardGrants.h"

namespace Game {

// The grants that wait for the player have changed. A new subscriber hears the present ones.
struct GlobalRewardsToClaimUpdatedEvent : EventHubEvent {
    std::vector<std::shared_ptr<RewardGrant>> rewardsToClaim;
};
// What one claim has given.
struct ClaimedRewardGrantsEvent : EventHubEvent {
    std::vector<ClaimedRewardGrant> claimedRewardGrants;
};

// The answer to the claim of a message's rewards.
struct GrantRewardsResponse {
    std::vector<std::shared_ptr<RewardGrant>> rewardsToClaim;
    std::vector<RewardedItem> rewardedItems;
    static void describe(Fields<GrantRewardsResponse>& f) {
        f("rewardsToClaim", &GrantRewardsResponse::rewardsToClaim);
        f("rewardedItems", &GrantRewardsResponse::rewardedItems);
    }
};

// Rewards that were promised and wait to be claimed. RewardIds.h reads their ids, RewardSums.h adds them up.
class RewardServiceApi {
public:
    virtual ~RewardServiceApi() = default;
    virtual std::optional<RewardItem> rewardItemFromRewardId(const std::string& rewardId) const = 0;
    virtual std::vector<std::shared_ptr<RewardGrant>> getFilteredRewardsToClaim() const = 0;  // all that wait
    virtual Promise<std::vector<RewardedItem>> claimPinsEarned() = 0;  // the chest of pins; empty when it is not full
    // Gives what was claimed. Grants that are not in there still wait.
    virtual Promise<std::vector<ClaimedRewardGrant>> claimGlobalRewardGrants(const std::vector<std::int64_t>& grantIds,
                                                                             GrantReason grantReason) = 0;
};

}
