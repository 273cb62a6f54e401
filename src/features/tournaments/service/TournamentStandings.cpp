/*
 * Serves the tables of tournaments and works out what places pay. Leaderboards and single entries
 * come through two caches, whose loaders run commands on the connection. Rewards are written into
 * the config that a TournamentInfo points to, first from the tables kept in rewardTables and
 * otherwise from a command whose reply is then kept there; after that they are scaled for the
 * cohort. The last part searches the player's rewards to claim and leaves that list unchanged.
 */
#include "features/tournaments/service/RoundRules.h"
#include "features/tournaments/service/TournamentService.h"

// Tables, and what they pay.
namespace Game {

static constexpr float rowsAreGathered = 0.2f;  // seconds
static constexpr int mostRowsAtOnce = 8, mostRowsKept = 64;
static constexpr Duration rowsAreKept = 6min;

// --- tables

std::unique_ptr<ICache<TournamentService::TableKey, TournamentService::Table>> TournamentService::tableCache() {
    return CacheBuilder<TableKey, Table>()
        .setValueLoader([this](const TableKey& key, Promise<Table> table) {
            connectionService.runCommand<GetTournamentLeaderboardCommand>({key.first, key.second})
                .then(this,
                      [table](const GetTournamentLeaderboardCommand::Result& result) {
                          table.resolve(result.leaderboard);
                      })
                .catchError(this, [table](const Failure& failure) { table.reject(failure); });
        })
        .build();
}

std::unique_ptr<ICache<std::string, TournamentService::OwnRow>> TournamentService::rowCache() {
    using Loader = BatchLoader<std::string, OwnRow>;
    auto fetch = [this](const Loader::Keys& instances, Promise<Loader::Values> rows) {
        // The ids are copied because the reply is handled later, when the reference to the keys
        // may no longer hold. The copy also says which ids need an answer.
        std::vector<std::string> ids;
        for (auto& id : instances) ids.push_back(id);
        connectionService.runCommand<GetLatestTournamentEntriesCommand>({ids})
            .then(this,
                  [ids, rows](const GetLatestTournamentEntriesCommand::Result& result) {
                      // A reply can arrive and still carry an exception. It is thrown before the
                      // loop, so that a failed request is not mistaken for rows that do not exist.
                      if (result.exception) throw ServiceApiException(*result.exception);
                      Loader::Values found;
                      for (auto& id : ids) {
                          const auto* row = result.tournamentEntries.get(id);
                          // Each id that was asked for gets a value. For ids a and b and a reply
                          // with only a, found holds a's row and nullopt for b: no entry, rather
                          // than a failure.
                          found[id] = row ? OwnRow(*row) : std::nullopt;
                      }
                      rows.resolve(found);
                  })
            .catchError(this, [rows](const Failure& failure) { rows.reject(failure); });
    };
    return CacheBuilder<std::string, OwnRow>()
        .setBatchLoader(std::move(fetch), rowsAreGathered, mostRowsAtOnce)
        .setMaxTimeToLive(rowsAreKept)
        .setEvictionPolicy(LRU_POLICY<std::string, OwnRow>(mostRowsKept))
        .retryFailures()
        .build();
}

Promise<TournamentService::Table> TournamentService::getTournamentLeaderboard(const std::string& id,
                                                                              std::optional<int> stageIndex) {
    // Callers name the tournament, but tables are cached by instance, so the entry has to supply
    // that id. Without one the cache is not asked.
    const auto entry = getUserTournamentEntry(id);
    if (!entry) return Promise<Table>::rejected(std::runtime_error("User not entered in tournament"));
    return tournamentLeaderboardCache->get({entry->tournamentInstanceId, stageIndex});
}
Promise<TournamentService::OwnRow> TournamentService::getTournamentEntry(const std::string& tournamentInstanceId) {
    return tournamentEntryCache->get(tournamentInstanceId);
}
// Takes the instance id, unlike getTournamentLeaderboard. The stage must be the one that the table
// was asked for with: dropping stage 1 leaves a table that was cached without a stage. The row is
// dropped in either case.
void TournamentService::invalidateLeaderboardCaches(const std::string& tournamentInstanceId,
                                                    std::optional<int> stageIndex) {
    tournamentLeaderboardCache->invalidate({tournamentInstanceId, stageIndex});
    tournamentEntryCache->invalidate(tournamentInstanceId);
}

Promise<TournamentLeaderboardResult> TournamentService::getLeaderboard(LeaderboardSpan span) {
    return connectionService.runCommand<GetGlobalTournamentLeaderboardCommand>({span}).then(
        this, [](const GetGlobalTournamentLeaderboardCommand::Result& result) {
            return TournamentLeaderboardResult{result.topPlayers, result.userLocalPlayers};
        });
}

// --- what places pay

static void takeRewards(TournamentConfigItem& config, const TournamentConfigItem& complete) {
    // Divisions are matched by type and not by position; one without a counterpart keeps the
    // preview it had.
    for (auto& division : config.divisions)
        for (auto& its : complete.divisions)
            if (its.divisionType == division.divisionType) division.rewardPreview = its.rewardPreview;
}

static void scaleRewards(const TournamentInfo& info) {
    for (auto& division : info.config->divisions) {
        const CohortInfo* cohort = info.divisionCohorts.get(division.divisionType);
        const auto* tier = cohort ? division.getRewardForCohortTier(cohort->tier) : nullptr;
        // Scaling starts from the plain preview each time, so repeated calls do not add up. A
        // division without a cohort or tier still gets a scaled preview, equal to the plain one.
        division.scaledRewardPreview = division.rewardPreview;
        if (tier && division.rewardPreview) division.scaledRewardPreview = scaledFor(*tier, *division.rewardPreview);
    }
}

// A schedule may come at any time, and lacks the rewards. Those that are known already are put back into it.
void TournamentService::takeKnownRewards(const TournamentInfo& info) const {
    const auto& hash = info.config->rewardTableHash;
    const auto same = std::ranges::find_if(rewardTables, [&](auto& table) { return table->rewardTableHash == hash; });
    if (info.config->hasRewardsDefined() || same == rewardTables.end()) return;
    takeRewards(*info.config, **same);
    scaleRewards(info);
}

Promise<TournamentService::Config> TournamentService::getTournamentRewardsAndUpdateConfigIfNeeded(
    const std::string& id) {
    const auto known = getTournamentFromUnfilteredSchedule(id);
    const auto found = known && known->config ? Promise<TournamentInfoPointer>::resolved(known) : fetch(id);
    return found.then(this, [this, id](const TournamentInfoPointer& info) {
        const auto complete = [info] {
            scaleRewards(*info);
            return info->config;
        };
        // Known tables are tried before the check, since they may make the command needless.
        takeKnownRewards(*info);
        if (info->config->hasRewardsDefined()) return Promise<Config>::resolved(complete());
        return connectionService.runCommand<GetTournamentRewardsCommand>({id}).then(
            this, [this, info, complete](const GetTournamentRewardsCommand::Result& result) {
                if (result.tournamentConfig) {
                    takeRewards(*info->config, *result.tournamentConfig);
                    // New tables are added at the end, so the first one is the oldest and makes
                    // room when the list is full.
                    if (rewardTables.size() >= mostRewardTables) rewardTables.erase(rewardTables.begin());
                    rewardTables.push_back(result.tournamentConfig);
                }
                return complete();
            });
    });
}

// --- what waits to be claimed

static std::vector<std::shared_ptr<RewardGrant>> grantsOf(GrantReason reason) {
    // Keeps the order of the player's list, as getPendingStageRewardGrant takes the last one, and
    // leaves out null grants so that callers need not check.
    std::vector<std::shared_ptr<RewardGrant>> grants;
    for (auto& grant : player().rewards->rewardsToClaim)
        if (grant && grant->reason == reason) grants.push_back(grant);
    return grants;
}

std::shared_ptr<TournamentRewardGrant> TournamentService::getPendingRewardGrant(std::int64_t rewardDefnId,
                                                                                bool checkForBagType) const {
    for (auto& grant : grantsOf(GrantReason::tournamentComplete)) {
        const auto its = std::dynamic_pointer_cast<TournamentRewardGrant>(grant);
        if (!its || its->tournamentRewardDefn.id != rewardDefnId) continue;
        // The first grant with this id decides. If a bag is asked for and it has none, the answer
        // is null and later grants are not looked at.
        return checkForBagType && !its->tournamentRewardDefn.hasMysteryBagToClaim() ? nullptr : its;
    }
    return nullptr;
}
std::shared_ptr<TournamentStageRewardGrant> TournamentService::getPendingStageRewardGrant() const {
    const auto grants = grantsOf(GrantReason::tournamentStageComplete);
    return grants.empty() ? nullptr : std::dynamic_pointer_cast<TournamentStageRewardGrant>(grants.back());
}
std::vector<std::int64_t> TournamentService::getPendingStageRewardGrantIds(
    const std::optional<std::string>& tournamentId) const {
    std::vector<std::int64_t> ids;
    for (auto& grant : grantsOf(GrantReason::tournamentStageComplete)) {
        const auto* its = dynamic_cast<const TournamentStageRewardGrant*>(grant.get());
        // Without a tournament id every stage grant counts, whatever its class; with one, the cast
        // must succeed and the tournament must match.
        if (!tournamentId || (its && its->tournamentId == *tournamentId)) ids.push_back(grant->grantId);
    }
    return ids;
}
std::optional<TournamentEntry> TournamentService::getNextTournamentStandingsToDisplay() const {
    // Returns the first completed entry whose grant still waits. Here a grant counts with or
    // without a bag, hence the false.
    if (const auto* data = userData())
        for (auto& entry : data->completedEntries)
            if (entry.rewardDefnId != 0 && getPendingRewardGrant(entry.rewardDefnId, false)) return entry;
    return std::nullopt;
}

}
