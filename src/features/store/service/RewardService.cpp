/*
 * Claims rewards from the server and keeps the player's list of open grants up to date. Claimed
 * grants are taken out of the user's document when the answer arrives, and new ones are announced
 * when a sideband brings them. Both paths end in rewardsToClaimUpdated, which reads the list
 * afresh. Reward ids are looked up in the game data that arrives by event.
 */
#include "account/UserServiceApi.h"
#include "core/events/EventHub.h"
#include "core/services/ServiceLocator.h"
#include "features/store/RewardServiceApi.h"
#include "features/store/service/MysteryBoxCommands.h"
#include "features/store/service/StoreCommands.h"
#include "models/GameDataServiceApi.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

namespace {

class RewardService final : public Object, public RewardServiceApi {
public:
    RewardService() : connection(getService<ConnectionServiceApi>()), users(getService<UserServiceApi>()) {
        EventHub::instance()->subscribe<GlobalGameDataEvent>(
            this, [this](const GlobalGameDataEvent& event) { globalGameData = event.globalGameData; });
        EventHub::instance()->subscribe<SidebandDataUpdatedEvent>(this, [this](const SidebandDataUpdatedEvent& event) {
            if (event.sidebandData && event.sidebandData->rewardsAdded)
                handleRewardsAdded(*event.sidebandData->rewardsAdded);
        });
    }

    // Gives a copy, or nothing if the id is unknown or the game data has not come yet.
    std::optional<RewardItem> rewardItemFromRewardId(const std::string& rewardId) const override {
        const RewardItem* item = globalGameData ? globalGameData->rewards.get(rewardId) : nullptr;
        return item ? std::optional(*item) : std::nullopt;
    }

    // Despite the name nothing is left out: the whole list is copied, and it is empty before the
    // login. The copy shares the grant objects with the player's document.
    std::vector<std::shared_ptr<RewardGrant>> getFilteredRewardsToClaim() const override {
        const Rewards* rewards = playersRewards();
        return rewards ? rewards->rewardsToClaim : std::vector<std::shared_ptr<RewardGrant>>();
    }

    Promise<std::vector<RewardedItem>> claimPinsEarned() override {
        // Earned pins belong to no slot, so slotIndex stays unset.
        return connection.runCommand<ClaimMysteryBoxRewardCommand>({MysteryBoxType::PINS_EARNED, {}})
            .then(this, [](const OpenedMysteryBox& opened) { return opened.rewardedItems; });
    }

    Promise<std::vector<ClaimedRewardGrant>> claimGlobalRewardGrants(const std::vector<std::int64_t>& grantIds,
                                                                     GrantReason grantReason) override {
        return connection.runCommand<ClaimGlobalRewardGrantsCommand>({grantIds, grantReason})
            .then(this, [this](const ClaimGlobalRewardGrantsCommand::Result& result) {
                // Fetched when the answer arrives, since the user may have changed. Only the
                // grants that the server confirms are removed: if 1, 2 and 3 were asked for and 1
                // and 3 come back, 2 stays in the list.
                if (Rewards* rewards = playersRewards())
                    for (auto& claimed : result.claimedRewardGrants)
                        std::erase_if(rewards->rewardsToClaim,
                                      [&](auto& grant) { return grant->grantId == claimed.grantId; });
                grantsClaimed.publish({.claimedRewardGrants = result.claimedRewardGrants});
                // Has to come after the removal, because the callback reads the player's list at
                // this moment and would otherwise tell the claimed grants again.
                rewardsToClaimUpdated.publishState();
                return result.claimedRewardGrants;
            });
    }

private:
    // None before the login.
    Rewards* playersRewards() const {
        // The result points into the user's document and does not own it, so fetch it anew for
        // each use and do not store it.
        const auto user = users.getUser();
        return user ? user->rewards.get() : nullptr;
    }

    // The user service has already added the new grants to the player's. A grant that the player had before is not
    // replaced, so its new object is not found there.
    void handleRewardsAdded(const std::vector<std::shared_ptr<RewardGrant>>& added) {
        const Rewards* rewards = playersRewards();
        if (!rewards) return;
        // This compares pointers, not grant ids. One match is enough, and the event goes out once
        // however many grants are new.
        if (std::ranges::any_of(added, [&](auto& grant) { return std::ranges::count(rewards->rewardsToClaim, grant); }))
            rewardsToClaimUpdated.publishState();
    }

    ConnectionServiceApi& connection;
    UserServiceApi& users;
    GameData globalGameData;  // none before the first login
    // The callback runs the same getter that callers use, so listeners and callers see the same
    // list.
    Published<GlobalRewardsToClaimUpdatedEvent> rewardsToClaimUpdated{
        [this](auto& tell) { tell({.rewardsToClaim = getFilteredRewardsToClaim()}); }};
    Published<ClaimedRewardGrantsEvent> grantsClaimed;
};

}

std::shared_ptr<RewardServiceApi> makeRewardService() { return std::make_shared<RewardService>(); }

}
