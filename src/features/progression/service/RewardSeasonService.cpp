#include "features/progression/service/RewardSeasonService.h"

#include "core/services/ServiceLocator.h"
#include "features/progression/service/MissionCommands.h"
#include "features/store/RewardServiceApi.h"
#include "features/store/StoreServiceApi.h"

namespace Game {

RewardSeasonService::RewardSeasonService()
    : connection(getService<ConnectionServiceApi>()), users(getService<UserServiceApi>()) {
    connection.serverProxy()->topic<RewardSeasonTopic>().subscribe<RewardSeasonDataUpdatedMessage>(
        this, [this](const RewardSeasonDataUpdatedMessage& push) { take(push.updatedRewardSeasonData); });
    EventHub::instance()->subscribe<SidebandDataUpdatedEvent>(this, [this](const SidebandDataUpdatedEvent& event) {
        const State state = event.sidebandData ? event.sidebandData->rewardSeason : nullptr;
        if (state) queuedRewardSeason = show(state) ? nullptr : state;
    });
}

// Links the seasons to their configurations. False if the present season is unknown; ended ones may be.
bool RewardSeasonService::applyReferences(RewardSeasonUserData& state) const {
    for (auto& entry : state.completedEntries) entry.config = getConfig(entry.seasonId);
    if (!state.activeEntry) return true;
    state.activeEntry->config = getConfig(state.activeEntry->seasonId);
    return state.activeEntry->config != nullptr;
}

bool RewardSeasonService::show(const State& state) {
    const auto user = users.getUser();
    if (!user || !state || !applyReferences(*state)) return false;
    user->rewardSeason = state;
    lastEvent = {};
    lastEvent.rewardSeason = state;
    updated.publish(lastEvent);
    return true;
}

void RewardSeasonService::take(const RewardSeasonData& pushed) {
    data = std::make_shared<RewardSeasonData>(pushed);
    const auto user = users.getUser();
    if (const State queued = std::exchange(queuedRewardSeason, nullptr))
        show(queued);
    else if (user)
        show(user->rewardSeason);
}

Promise<RewardedItem> RewardSeasonService::claimRewardSeasonItemReward(const std::string& seasonId, int stage,
                                                                       bool standard) {
    return connection.runCommand<ClaimRewardSeasonRewardCommand>({seasonId, stage, standard})
        .then(this, [](const ClaimRewardSeasonRewardCommand::Result& result) { return result.rewardedItem; });
}
Promise<> RewardSeasonService::purchaseStageUnlock(const std::string& seasonId, int stage,
                                                   CurrencyPrice expectedPrice) {
    return connection.runCommand<PurchaseRewardSeasonStageUnlockCommand>({seasonId, stage, expectedPrice})
        .then(this, [](const Empty&) {});
}

std::shared_ptr<const RewardSeasonConfig> RewardSeasonService::getConfig(const std::string& seasonId) const {
    if (!data) return nullptr;
    for (auto* config : {&data->currentConfig, &data->prevConfig})
        if (*config && (*config)->id == seasonId) return {data, &**config};
    return nullptr;
}
std::shared_ptr<const RewardSeasonConfig> RewardSeasonService::getPreviousRewardSeasonConfig() const {
    return data && data->prevConfig ? std::shared_ptr<const RewardSeasonConfig>(data, &*data->prevConfig) : nullptr;
}
std::optional<Instant> RewardSeasonService::getNextSeasonStartTime() const {
    return data ? data->nextSeasonStartTime : std::nullopt;
}
std::string RewardSeasonService::getPreSeasonHeaderImageUrl() const {
    return data ? data->preSeasonHeaderImageUrl : std::string();
}

bool RewardSeasonService::isEligibleForBundlePurchase() const {
    const auto& active = player().rewardSeason->activeEntry;
    if (!active) return false;
    const auto& entry = *active;
    const auto bundle =
        entry.config ? getService<StoreServiceApi>().getItemDefn(entry.config->passPriceBonusStoreItemId) : nullptr;
    const auto ranks = bundle ? getService<RewardServiceApi>().rewardItemFromRewardId(bundle->rewardId) : std::nullopt;
    return ranks && ranks->rewardSeasonStageUnlocks < entry.getNumberOfStagesUntilCompletion() &&
           !entry.isRewardSeasonComplete();
}

}
