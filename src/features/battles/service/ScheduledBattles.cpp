/*
 * Keeps the schedule of battles and completes their configurations. Each arriving battle passes
 * through link, which adds state, course data and rewards, before it is stored or handed out.
 * Rewards are shared between battles by the hash of their table, so one download can serve several
 * of them. The schedule is published after linking, and waits for a request if the battle being
 * played lacks its rewards.
 */
#include "core/time/TimeUtil.h"
#include "features/battles/service/BattleService.h"

// Which battles there are, and what they pay.
namespace Game {

// --- the schedule comes

void BattleService::handleSchedule(const std::vector<std::shared_ptr<BattleInfo>>& battles) {
    auto schedule = std::make_shared<Schedule>();
    std::map<std::string, Config> configs;
    for (auto& info : battles) {
        if (!info) continue;
        // A push may leave out a configuration that was sent before. The same object is used
        // again, so the rewards and courses already filled in are still there.
        if (const auto known = knownConfigs.find(info->id); !info->config && known != knownConfigs.end())
            info->config = known->second;
        // Neither sent nor known: the battle is left out, because the code below relies on each
        // scheduled battle having a configuration.
        if (!info->config) continue;
        configs[info->id] = info->config;
        link(*info);
        schedule->push_back(info);
    }
    // Replaced, not merged, so battles that have left the schedule do not pile up. If one returns,
    // it must bring its configuration again.
    knownConfigs = std::move(configs);
    scheduledBattles = std::move(schedule);
    // The battle that the player is in needs its rewards first.
    const Config played =
        currentMatchSession ? std::const_pointer_cast<BattleConfig>(currentMatchSession->division.config) : nullptr;
    // Without a battle in play, or with its rewards at hand, nothing has to be waited for.
    if (!played || findRewards(*played)) return scheduleUpdated.publishState();
    // Success and failure both publish. A failed request, or a battle no longer scheduled, must
    // not keep the new schedule from the listeners.
    getBattleRewardsAndUpdateConfigIfNeeded(played->id)
        .then(this, [this] { scheduleUpdated.publishState(); })
        .catchError(this, [this] { scheduleUpdated.publishState(); });
}

void BattleService::tellSchedule() {
    if (!scheduledBattles) return;
    // The list is const for its readers, but its infos have to be completed in place now that the
    // courses are known.
    for (auto& info : *scheduledBattles) link(const_cast<BattleInfo&>(*info));
    scheduleUpdated.publishState();
}

// Needs a configuration; handleSchedule and getBattleInfo check for it first. Without game data
// the courses are skipped, and tellSchedule calls this again later.
void BattleService::link(BattleInfo& info) {
    BattleConfig& config = *info.config;
    config.id = info.id, config.state = info.state, config.chatChannelId = info.chatChannelId;
    if (globalGameData)
        for (auto& division : config.divisions)
            for (auto& stage : division.stages) {
                const auto* course = globalGameData->courseConfig.get(stage.holeInfo.course);
                // A course missing from the game data leaves the stage as it was sent, and the
                // other stages are still filled.
                if (!course) continue;
                stage.holeInfo.configItem = *course;
                if (const auto* hole = (*course)->getHoleInfo(stage.holeInfo.hole)) stage.holeInfo.par = hole->par;
            }
    // Keeping comes first: rewards that this battle brings become a table for others, and
    // takeRewards then finds that very object and stops.
    keepRewards(info.config);
    takeRewards(config);
}

// --- the schedule is asked for

BattleInfoPointer BattleService::find(const std::string& battleId) const {
    if (scheduledBattles)
        for (auto& info : *scheduledBattles)
            if (info->id == battleId) return info;
    return nullptr;
}

std::vector<BattleDivision> BattleService::getEligibleDivisions() const {
    std::vector<BattleDivision> divisions;
    if (scheduledBattles && !scheduledBattles->empty()) {
        // The first battle stands for all here; the others' divisions are not looked at.
        const Config& config = scheduledBattles->front()->config;
        for (auto& division : config->divisions) divisions.emplace_back(config, division.divisionType);
    }
    return divisions;
}

Promise<BattleInfoPointer> BattleService::getBattleInfo(const std::string& battleId) {
    return connectionService.runCommand<GetBattleInfoCommand>({battleId}).then(this, [this, battleId](auto& result) {
        const auto info = result.battleInfo;
        if (!info || !info->config) throw NonFatalException("There is no battle " + battleId);
        link(*info);
        // A battle outside the schedule is handed to the caller, but not added. For a scheduled
        // one the list is copied before the exchange, as others may hold the old one. No event is
        // published.
        if (find(battleId)) {
            auto schedule = std::make_shared<Schedule>(*scheduledBattles);
            for (auto& scheduled : *schedule)
                if (scheduled->id == battleId) scheduled = info;
            scheduledBattles = std::move(schedule);
            // Later pushes without a configuration must find this newer one, not the one it
            // replaced.
            knownConfigs[battleId] = info->config;
        }
        return BattleInfoPointer(info);
    });
}

// --- rewards

// The rewards of any battle with the same table, whichever battle brought them.
BattleService::Config BattleService::findRewards(const BattleConfig& config) const {
    // Equal hashes are taken to mean equal rewards, so the table must be identified by its hash
    // alone.
    const auto table = std::ranges::find(rewardTables, config.rewardTableHash, &BattleConfig::rewardTableHash);
    return table == rewardTables.end() ? nullptr : *table;
}
void BattleService::keepRewards(const Config& config) {
    if (!config->hasRewardsDefined() || findRewards(*config)) return;
    // The oldest goes first: with five tables held, a sixth removes the one at the front. Battles
    // that already took its previews keep them.
    if (rewardTables.size() >= mostRewardTables) rewardTables.pop_front();
    rewardTables.push_back(config);
}
void BattleService::takeRewards(BattleConfig& config) const {
    const Config table = findRewards(config);
    // The table may be this very configuration, and then there is nothing to copy.
    if (!table || table.get() == &config) return;
    // Divisions are matched by type, not by position, as two battles may list them differently.
    // One that the table lacks keeps its own preview.
    for (auto& division : config.divisions)
        for (auto& its : table->divisions)
            if (its.divisionType == division.divisionType) division.rewardPreview = its.rewardPreview;
}

std::optional<std::vector<BagRewardPreview::RewardDefn>> BattleService::getCachedBattleRewards(
    const BattleConfig& config, DivisionType type) const {
    // No table, no such division and no preview all end in the same empty answer.
    if (const Config table = findRewards(config))
        for (auto& division : table->divisions)
            if (division.divisionType == type && division.rewardPreview) return division.rewardPreview->rewards;
    return std::nullopt;
}

std::string BattleService::unknownBattle(const std::string& battleId) const {
    std::string known;
    if (scheduledBattles)
        for (auto& info : *scheduledBattles) known += info->id + ",";
    return "Unknown battle ID '" + battleId + "'. only have '" + known + "'. time now " + toText(TimeUtil::now());
}

Promise<std::shared_ptr<const BattleConfig>> BattleService::getBattleRewardsAndUpdateConfigIfNeeded(
    const std::string& battleId) {
    using Answer = Promise<std::shared_ptr<const BattleConfig>>;
    const auto info = find(battleId);
    if (!info) return Answer::rejected(std::runtime_error(unknownBattle(battleId)));
    // Tried again before asking, because another battle may have brought the same table since this
    // one was linked.
    keepRewards(info->config);
    takeRewards(*info->config);
    if (info->config->hasRewardsDefined()) return Answer::resolved(info->config);
    return connectionService.runCommand<GetBattleRewardsCommand>({battleId})
        .then(this, [this, info](const GetBattleRewardsCommand::Result& result) -> std::shared_ptr<const BattleConfig> {
            // The answer is stored as a table and not exchanged for the scheduled configuration,
            // so pointers to that one stay valid and see the rewards. Without a configuration in
            // the answer, the old one is returned as it is.
            if (result.battleConfig) keepRewards(result.battleConfig);
            takeRewards(*info->config);
            return info->config;
        });
}

}
