/*
 * Declares the service that claims rewards and tracks the grants the player can still claim. The
 * grants themselves live in the user's document; only the game data is held here.
 */
#pragma once
#include "account/UserServiceApi.h"
#include "core/events/EventHub.h"
#include "features/store/RewardServiceApi.h"
#include "models/GameDataServiceApi.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

class RewardService final : public Object, public RewardServiceApi {
public:
    RewardService();
    std::optional<RewardItem> rewardItemFromRewardId(const std::string& rewardId) const override;
    std::vector<std::shared_ptr<RewardGrant>> getFilteredRewardsToClaim() const override;
    Promise<std::vector<RewardedItem>> claimPinsEarned() override;
    Promise<std::vector<ClaimedRewardGrant>> claimGlobalRewardGrants(const std::vector<std::int64_t>& grantIds,
                                                                     GrantReason grantReason) override;

private:
    // A plain pointer into the user's document, so it must be checked for null and not kept.
    Rewards* playersRewards() const;  // none before the login
    void handleRewardsAdded(const std::vector<std::shared_ptr<RewardGrant>>& added);

    ConnectionServiceApi& connection;
    UserServiceApi& users;
    GameData globalGameData;  // none before the first login
    // Captures `this` and reads the list only when it runs, so change the player's grants before
    // publishing.
    Published<GlobalRewardsToClaimUpdatedEvent> rewardsToClaimUpdated{
        [this](auto& tell) { tell({.rewardsToClaim = getFilteredRewardsToClaim()}); }};
    Published<ClaimedRewardGrantsEvent> grantsClaimed;
};

}
