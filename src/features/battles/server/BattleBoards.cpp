#include "features/battles/server/BattleBoards.h"

#include "features/battles/server/BattleReferee.h"

namespace Game {

// By what their members have scored together.
std::vector<BattleGuildLeaderboardEntry> BattleBoards::clubsIn(const BattleStageLeaderboard& stage) {
    std::map<std::string, BattleGuildLeaderboardEntry> byClub;
    for (auto& row : stage.rows) {
        const std::string club = clubs.clubOf(row.userId);
        if (club.empty()) continue;
        auto& its = byClub[club];
        its.guildId = club, ++its.participatingMemberCount, its.totalScore += row.points;
    }
    std::vector<BattleGuildLeaderboardEntry> all;
    for (auto& [club, entry] : byClub) all.push_back(entry);
    std::ranges::stable_sort(all, std::greater(), &BattleGuildLeaderboardEntry::totalScore);
    for (int rank = 1; auto& entry : all) entry.rank = rank++;
    return all;
}

int BattleBoards::clubRankOf(const std::string& userId, const BattleStageLeaderboard& stage) {
    const std::string club = clubs.clubOf(userId);
    if (club.empty()) return 0;
    for (auto& entry : clubsIn(stage))
        if (entry.guildId == club) return entry.rank;
    return 0;
}

// In a stage of the player's division.
GetBattleGuildLeaderboardCommand::Result BattleBoards::clubsOf(ServerCall& call,
                                                               const GetBattleGuildLeaderboardCommand::Params& params) {
    constexpr std::size_t shownAtMost = 25;
    GetBattleGuildLeaderboardCommand::Result result;
    const auto& data = call.player.get<User>().battleUserData;
    std::optional<DivisionType> division;
    if (data) {
        if (const auto* entry = data->activeEntries.get(params.battleId)) division = entry->division;
        for (auto& entry : data->completedEntries)
            if (entry.battleId == params.battleId) division = entry.division;
    }
    const std::string id = division ? BattleReferee::idOf(params.battleId, *division) : "";
    if (!division || !server.shared().has<BattleMatch>(id)) return result;
    const auto& stages = server.shared().get<BattleMatch>(id).complete;
    if (params.stageIndex < 0 || params.stageIndex >= int(stages.size())) return result;
    for (auto& entry : clubsIn(stages[std::size_t(params.stageIndex)])) {
        if (result.topEntries.size() < shownAtMost) result.topEntries.push_back(entry);
        if (entry.guildId == params.guildId) result.localEntries.push_back(entry);
    }
    return result;
}

// Of the battles on each full hour, in turn of all divisions; then whoever of the players has won since.
std::vector<BattleWallOfFameEntry> BattleBoards::latestWinners() {
    constexpr int hoursShown = 12;
    std::vector<BattleWallOfFameEntry> winners;
    const auto add = [&](const Battle& battle, DivisionType division,
                         const std::vector<BattleStageLeaderboard>& stages) {
        if (stages.empty() || stages.back().rows.empty()) return;
        const auto& best = stages.back().rows.front();
        const int players = int(stages.front().rows.size());
        winners.push_back({.battleId = battle.id,
                           .userId = best.userId,
                           .ballId = best.ballId,
                           .division = division,
                           .globalPercentile = 99,
                           .holeOuts = best.holeOutCount,
                           .playersDefeated = players - 1,
                           .totalPlayers = players,
                           .battleStartTime = battle.config->startTime});
    };
    for (auto& id : server.shared().names<BattleMatch>()) {
        const BattleMatch& match = server.shared().get<BattleMatch>(id);
        const auto battle = plans.find(match.battleId);
        const bool isPlayers = match.isOver && !match.complete.empty() && !match.complete.back().rows.empty() &&
                               !findResident(server, match.complete.back().rows.front().userId);
        if (battle && isPlayers) add(*battle, match.division, match.complete);
    }
    const Instant hour = std::chrono::floor<std::chrono::hours>(server.now());
    for (int i = 1; i <= hoursShown; ++i) {
        const auto battle = plans.nextAfter(hour - std::chrono::hours(i));
        if (!battle) continue;
        const auto number = std::size_t((hour - std::chrono::hours(i)).time_since_epoch() / 1h);
        const auto& division = battle->config->divisions[number % battle->config->divisions.size()];
        add(*battle, division.divisionType, field.tablesOfResidents(*battle, division.divisionType));
    }
    std::ranges::stable_sort(winners, std::greater(), &BattleWallOfFameEntry::battleStartTime);
    return winners;
}

}
