#pragma once
#include "core/events/EventHub.h"
#include "models/RewardGrants.h"

namespace Game {

// The grants that the player can claim have changed. A new subscriber gets the present ones.
struct GlobalRewardsToClaimUpdatedEvent : EventHubEvent {
    std::vector<std::shared_ptr<RewardGrant>> rewardsToClaim;
};
// What one claim has brought.
struct ClaimedRewardGrantsEvent : EventHubEvent {
    std::vector<ClaimedRewardGrant> claimedRewardGrants;
};

// The answer to the claim of a message's rewards.
struct GrantRewardsResponse {
    std::vector<std::shared_ptr<RewardGrant>> rewardsToClaim;
    std::vector<RewardedItem> rewardedItems;
    static void describe(auto& f) {
        f("rewardsToClaim", &GrantRewardsResponse::rewardsToClaim);
        f("rewardedItems", &GrantRewardsResponse::rewardedItems);
    }
};

// Rewards that the player has been promised and can claim. RewardIds.h reads their ids, RewardSums.h adds them up.
class RewardServiceApi {
public:
    virtual ~RewardServiceApi() = default;
    virtual std::optional<RewardItem> rewardItemFromRewardId(const std::string& rewardId) const = 0;
    virtual std::vector<std::shared_ptr<RewardGrant>> getFilteredRewardsToClaim() const = 0;  // all that can be claimed
    virtual Promise<std::vector<RewardedItem>> claimPinsEarned() = 0;  // the chest of pins; empty if it is not full
    // Resolves with what was claimed. Grants that are missing there can still be claimed.
    virtual Promise<std::vector<ClaimedRewardGrant>> claimGlobalRewardGrants(const std::vector<std::int64_t>& grantIds,
                                                                             GrantReason grantReason) = 0;
};
std::shared_ptr<RewardServiceApi> makeRewardService();

}
