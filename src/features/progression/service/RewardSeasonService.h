/*
 * Declares the service that answers questions about reward seasons and passes claims and purchases
 * to the server. Its answers rest on the latest push in data, while the player's state goes
 * through show, which links it to that push before publishing it.
 */
#pragma once
#include "account/UserServiceApi.h"
#include "core/events/EventHub.h"
#include "features/progression/RewardSeasonServiceApi.h"
#include "features/progression/RewardSeasonUserData.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

class RewardSeasonService final : public Object, public RewardSeasonServiceApi {
public:
    RewardSeasonService();
    Promise<RewardedItem> claimRewardSeasonItemReward(const std::string& seasonId, int stage, bool standard) override;
    Promise<> purchaseStageUnlock(const std::string& seasonId, int stage, CurrencyPrice expectedPrice) override;
    // Null for a season that the latest push does not contain, and before the first push.
    std::shared_ptr<const RewardSeasonConfig> getConfig(const std::string& seasonId) const override;
    std::shared_ptr<const RewardSeasonConfig> getPreviousRewardSeasonConfig() const override;
    std::optional<Instant> getNextSeasonStartTime() const override;
    std::string getPreSeasonHeaderImageUrl() const override;
    bool isEligibleForBundlePurchase() const override;
    // The fallback of 1 is neutral for a multiplier, so callers need not ask whether a push has
    // come.
    float getPinPerkMult() const override { return data ? data->pinPerkMult : 1; }
    float getOpenBagPerkMult() const override { return data ? data->openBagPerkMult : 1; }

private:
    using State = std::shared_ptr<RewardSeasonUserData>;
    // Judges only the present season: an ended one may stay without a configuration.
    bool applyReferences(RewardSeasonUserData& state) const;
    bool show(const State& state);
    void take(const RewardSeasonData& pushed);

    // Both are references, so the two services must outlive this one.
    ConnectionServiceApi& connection;
    UserServiceApi& users;
    std::shared_ptr<const RewardSeasonData> data;  // the latest push; none before the first
    State queuedRewardSeason;                      // waits until its season has been pushed
    UserRewardSeasonDataUpdatedEvent lastEvent;
    Published<UserRewardSeasonDataUpdatedEvent> updated{[this](auto& tell) {
        if (users.getUser() && lastEvent.rewardSeason) tell(lastEvent);
    }};
};

}
