/*
 * Holds the season configurations, links the player's seasons to them and sends claims and
 * purchases to the server. Configurations come as pushes and the player's state in sideband
 * events, in either order. show accepts a state only if its present season is known, otherwise the
 * state is queued and take tries it with the next push. The getters read the latest push and fall
 * back to null, empty or neutral values before the first one.
 */
#include "account/UserServiceApi.h"
#include "core/events/EventHub.h"
#include "core/services/ServiceLocator.h"
#include "features/progression/RewardSeasonServiceApi.h"
#include "features/progression/RewardSeasonUserData.h"
#include "features/progression/service/MissionCommands.h"
#include "features/store/RewardServiceApi.h"
#include "features/store/StoreServiceApi.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

namespace {

class RewardSeasonService final : public Object, public RewardSeasonServiceApi {
public:
    RewardSeasonService() : connection(getService<ConnectionServiceApi>()), users(getService<UserServiceApi>()) {
        connection.serverProxy()->topic<RewardSeasonTopic>().subscribe<RewardSeasonDataUpdatedMessage>(
            this, [this](const RewardSeasonDataUpdatedMessage& push) { take(push.updatedRewardSeasonData); });
        EventHub::instance()->subscribe<SidebandDataUpdatedEvent>(this, [this](const SidebandDataUpdatedEvent& event) {
            const State state = event.sidebandData ? event.sidebandData->rewardSeason : nullptr;
            // Once a state has been shown, the queue is emptied, so that a later push does not
            // bring back an older state.
            if (state) queuedRewardSeason = show(state) ? nullptr : state;
        });
    }

    Promise<RewardedItem> claimRewardSeasonItemReward(const std::string& seasonId, int stage, bool standard) override {
        return connection.runCommand<ClaimRewardSeasonRewardCommand>({seasonId, stage, standard})
            .then(this, [](const ClaimRewardSeasonRewardCommand::Result& result) { return result.rewardedItem; });
    }
    // The price goes along with the request as the caller gave it; nothing is compared here.
    Promise<> purchaseStageUnlock(const std::string& seasonId, int stage, CurrencyPrice expectedPrice) override {
        return connection.runCommand<PurchaseRewardSeasonStageUnlockCommand>({seasonId, stage, expectedPrice})
            .then(this, [](const Empty&) {});
    }

    // Looks at the current season, then the previous one. The pointer returned shares ownership of
    // the whole push, so a caller may keep it after a newer push has replaced data.
    std::shared_ptr<const RewardSeasonConfig> getConfig(const std::string& seasonId) const override {
        if (!data) return nullptr;
        for (auto* config : {&data->currentConfig, &data->prevConfig})
            if (*config && (*config)->id == seasonId) return {data, &**config};
        return nullptr;
    }
    std::shared_ptr<const RewardSeasonConfig> getPreviousRewardSeasonConfig() const override {
        return data && data->prevConfig ? std::shared_ptr<const RewardSeasonConfig>(data, &*data->prevConfig) : nullptr;
    }
    std::optional<Instant> getNextSeasonStartTime() const override {
        return data ? data->nextSeasonStartTime : std::nullopt;
    }
    std::string getPreSeasonHeaderImageUrl() const override {
        return data ? data->preSeasonHeaderImageUrl : std::string();
    }

    // The bundle is offered only if the player can use all its stages and at least one would still
    // remain. With 10 unlocks in the bundle, 11 stages to go qualify but 10 do not. The player's
    // rewardSeason must be set before this is called.
    bool isEligibleForBundlePurchase() const override {
        const auto& active = player().rewardSeason->activeEntry;
        if (!active) return false;
        const auto& entry = *active;
        // A season without a configuration has no bundle, and a bundle without a known reward has
        // no ranks. Either way the answer is false.
        const auto bundle =
            entry.config ? getService<StoreServiceApi>().getItemDefn(entry.config->passPriceBonusStoreItemId) : nullptr;
        const auto ranks =
            bundle ? getService<RewardServiceApi>().rewardItemFromRewardId(bundle->rewardId) : std::nullopt;
        return ranks && ranks->rewardSeasonStageUnlocks < entry.getNumberOfStagesUntilCompletion() &&
               !entry.isRewardSeasonComplete();
    }

    // Before the first push the factor is 1, which leaves a multiplied value unchanged.
    float getPinPerkMult() const override { return data ? data->pinPerkMult : 1; }
    float getOpenBagPerkMult() const override { return data ? data->openBagPerkMult : 1; }

private:
    using State = std::shared_ptr<RewardSeasonUserData>;

    // Links the seasons to their configurations. False if the present season is unknown; ended ones may be.
    bool applyReferences(RewardSeasonUserData& state) const {
        // An ended season that is in neither configuration gets a null config, so readers of
        // completedEntries must test it.
        for (auto& entry : state.completedEntries) entry.config = getConfig(entry.seasonId);
        // Having no season at present is a valid state and is shown.
        if (!state.activeEntry) return true;
        state.activeEntry->config = getConfig(state.activeEntry->seasonId);
        return state.activeEntry->config != nullptr;
    }

    // Linking comes before the user is touched, so a refused state leaves the present season in
    // place and publishes nothing.
    bool show(const State& state) {
        const auto user = users.getUser();
        if (!user || !state || !applyReferences(*state)) return false;
        user->rewardSeason = state;
        lastEvent = {};
        lastEvent.rewardSeason = state;
        updated.publish(lastEvent);
        return true;
    }

    // Stores the push before showing, since getConfig reads from data. Without a queued state the
    // user's own is linked again, which moves its links to the new configurations.
    void take(const RewardSeasonData& pushed) {
        data = std::make_shared<RewardSeasonData>(pushed);
        const auto user = users.getUser();
        if (const State queued = std::exchange(queuedRewardSeason, nullptr))
            show(queued);
        else if (user)
            show(user->rewardSeason);
    }

    ConnectionServiceApi& connection;
    UserServiceApi& users;
    std::shared_ptr<const RewardSeasonData> data;  // the latest push; none before the first
    State queuedRewardSeason;                      // waits until its season has been pushed
    UserRewardSeasonDataUpdatedEvent lastEvent;
    // Until a user and a shown season exist, nothing is told.
    Published<UserRewardSeasonDataUpdatedEvent> updated{[this](auto& tell) {
        if (users.getUser() && lastEvent.rewardSeason) tell(lastEvent);
    }};
};

}

std::shared_ptr<RewardSeasonServiceApi> makeRewardSeasonService() { return std::make_shared<RewardSeasonService>(); }

}
