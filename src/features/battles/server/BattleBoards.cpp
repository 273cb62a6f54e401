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

// Of the battles with stars, in turn of all divisions; and whoever of the players has won any battle.
// The most points come first.
std::vector<BattleWallOfFameEntry> BattleBoards::latestWinners() {
    constexpr int hoursShown = 12;
    constexpr Duration lasts = 5min;
    std::vector<BattleWallOfFameEntry> winners;
    const auto isWonByPlayer = [this](const BattleMatch& match) {
        return match.isOver && !match.complete.empty() && !match.complete.back().rows.empty() &&
               !findResident(server, match.complete.back().rows.front().userId);
    };
    const auto add = [&](const Battle& battle, DivisionType division,
                         const std::vector<BattleStageLeaderboard>& stages) {
        if (stages.empty() || stages.back().rows.empty()) return;
        const auto& best = stages.back().rows.front();
        if (!findResident(server, best.userId) && !server.findPlayer(best.userId)) return;  // his account has ended
        const int players = int(stages.front().rows.size());
        winners.push_back({.battleId = battle.id,
                           .userId = best.userId,
                           .ballId = best.ballId,
                           .division = division,
                           .globalPercentile = 99,
                           .holeOuts = best.holeOutCount,
                           .playersDefeated = players - 1,
                           .totalPlayers = players,
                           .points = best.points,
                           .battleStartTime = battle.config->startTime});
    };
    for (auto& id : server.shared().names<BattleMatch>()) {
        const BattleMatch& match = server.shared().get<BattleMatch>(id);
        const auto battle = plans.find(match.battleId);
        if (battle && isWonByPlayer(match)) add(*battle, match.division, match.complete);
    }
    const Instant now = server.now(), first = now - std::chrono::hours(hoursShown);
    for (auto battle = plans.nextWithStars(first); battle && battle->config->startTime < now;
         battle = plans.nextWithStars(battle->config->startTime)) {
        const Instant start = battle->config->startTime;
        const auto& divisions = battle->config->divisions;
        const DivisionType division = divisions[std::size_t(start.time_since_epoch() / 1h) % divisions.size()].divisionType;
        const std::string id = BattleReferee::idOf(battle->id, division);
        if (!server.shared().has<BattleMatch>(id)) {
            if (start + lasts < now) add(*battle, division, field.tablesOfResidents(*battle, division));
            continue;
        }
        const BattleMatch& match = server.shared().get<BattleMatch>(id);
        if (match.isOver && !isWonByPlayer(match)) add(*battle, division, match.complete);
    }
    std::ranges::stable_sort(winners, std::greater(), &BattleWallOfFameEntry::points);
    return winners;
}

}
